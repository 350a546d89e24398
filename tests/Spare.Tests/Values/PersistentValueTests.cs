/*
 * Checks two stores for records, one by key and one in a file, by reading the values back through
 * new instances.
 */
using Orvo.Core.Persistence;

namespace Spare.Tests;

public sealed class PersistentValueTests : StageTest
{
    private sealed record Secret(string Uid = "", string Password = "");

    [Fact]
    public void StoresARecordOnlyIfItChanged()
    {
        SerializablePersistentValue<Secret> record = new("record", new Secret("a"));
        var heard = 0;
        record.OnValueChanged += _ => heard++;
        // Records compare by content, so this equal value raises no event and only "b" is counted.
        record.Value = new Secret("a");
        record.Value = new Secret("b");
        Assert.Equal((1, "b"), (heard, new SerializablePersistentValue<Secret>("record").Value.Uid));

        FileSystemPersistentValue<Secret> file = new("file", () => new Secret("default"));
        Assert.Equal("default", file.Value.Uid);
        file.Value = new Secret("kept");
        Assert.Equal("kept", new FileSystemPersistentValue<Secret>("file").Value.Uid);
        // Text that can't be read as a record must lead to the default and not to an exception.
        File.WriteAllText(Path.Combine(Host.Folders.Data, "file.bin"), "{");
        Assert.Equal("default", new FileSystemPersistentValue<Secret>("file", () => new Secret("default")).Value.Uid);
    }
}
