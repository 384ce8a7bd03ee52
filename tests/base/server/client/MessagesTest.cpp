#include <google/protobuf/descriptor.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include <memory>

#include "engine/files/Files.h"
#include "server/client/DBManager.h"
#include "server/client/MapHandle.h"

using namespace google::protobuf;

namespace {
/// Gives each field a different value, and each list one item.
void Fill(Message& message, int depth = 0) {
    const Reflection& fields = *message.GetReflection();
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const FieldDescriptor* field = message.GetDescriptor()->field(i);
        const int number = 1000 + field->number();
        auto set = [&](auto one, auto more, auto value) {
            field->is_repeated() ? (fields.*more)(&message, field, value)
                                 : (fields.*one)(&message, field, value);
        };
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                set(&Reflection::SetInt32, &Reflection::AddInt32, number);
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                set(&Reflection::SetInt64, &Reflection::AddInt64, number * int64_t(5'000'000));
                break;
            case FieldDescriptor::CPPTYPE_UINT32:
                set(&Reflection::SetUInt32, &Reflection::AddUInt32, uint32_t(number));
                break;
            case FieldDescriptor::CPPTYPE_UINT64:
                set(&Reflection::SetUInt64, &Reflection::AddUInt64, uint64_t(number));
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                set(&Reflection::SetFloat, &Reflection::AddFloat, float(number) / 4);
                break;
            case FieldDescriptor::CPPTYPE_DOUBLE:
                set(&Reflection::SetDouble, &Reflection::AddDouble, double(number) / 4);
                break;
            case FieldDescriptor::CPPTYPE_BOOL: set(&Reflection::SetBool, &Reflection::AddBool, true); break;
            case FieldDescriptor::CPPTYPE_ENUM: {
                const EnumDescriptor* values = field->enum_type();
                set(&Reflection::SetEnumValue, &Reflection::AddEnumValue,
                    values->value(values->value_count() - 1)->number());
                break;
            }
            case FieldDescriptor::CPPTYPE_STRING: {
                std::string text = field->type() == FieldDescriptor::TYPE_BYTES ? std::string("\0|\xff", 3)
                                                                                : "花|" + field->name();
                field->is_repeated() ? fields.AddString(&message, field, text)
                                     : fields.SetString(&message, field, text);
                break;
            }
            case FieldDescriptor::CPPTYPE_MESSAGE:
                if (depth < 4)
                    Fill(*(field->is_repeated() ? fields.AddMessage(&message, field)
                                                : fields.MutableMessage(&message, field)),
                         depth + 1);
                break;
        }
    }
}
}  // namespace

TEST(Messages, OfEveryTypeArriveAsTheyWereSent) {
    int count = 0;
    for (const std::string& name : Files::List("src/base/server/messages")) {
        const FileDescriptor* file =
            DescriptorPool::generated_pool()->FindFileByName("server/messages/" + name);
        ASSERT_TRUE(file) << name;
        for (int i = 0; i < file->message_type_count(); ++i, ++count) {
            const Descriptor* type = file->message_type(i);
            SCOPED_TRACE(type->full_name());
            std::unique_ptr<Message> sent(MessageFactory::generated_factory()->GetPrototype(type)->New()),
                read(sent->New());
            Fill(*sent);
            std::string json;
            ASSERT_TRUE(util::MessageToJsonString(*sent, &json).ok());
            ASSERT_TRUE(util::JsonStringToMessage(json, read.get()).ok()) << json;
            EXPECT_TRUE(util::MessageDifferencer::Equals(*sent, *read)) << json;

            bool isForTheCache = !MapHandle::Instance().Contains(type->full_name());
            MapHandle::Instance().Call(type->full_name(), sent->SerializeAsString());
            auto pushed = DBManager::Message().GetDB(type->full_name()).Get();
            ASSERT_EQ(bool(pushed), isForTheCache);
            if (pushed) EXPECT_TRUE(util::MessageDifferencer::Equals(*sent, *pushed)) << json;
        }
    }
    EXPECT_GT(count, 100);
}
