/*
 * Tests the log of writes that a CommitLog keeps in the commits table: erasing a user, passing on
 * entries and trimming. Entries are added inside a transaction of the store, and the tests read
 * the table directly where the log itself doesn't show the result.
 */
namespace Backend.Tests;

public sealed class CommitLogTests : DevicesTest
{
    /// <summary>Devices choose their own uid, which mustn't remove unread changes of other devices.</summary>
    [Fact]
    public void ErasingAUserKeepsTheWritesOfOthers()
    {
        using SqliteStore file = new(CloudFile);
        CommitLog log = new(file);
        string[][] paths =
            [["v1", "users", "apps", "name"], ["v1", "users", "ben", "apps", "tirro"], ["attributes", "apps"]];
        file.Write(() =>
        {
            // The name apps is the owner in the first and last path, but only a node of ben in the
            // second.
            foreach (var path in paths)
                log.Add("tree", [new(path, 1L)]);
            return true;
        });
        log.ProcessNew(static (_, _, _) => { }, static () => { });
        // EraseUser returns its work in parts, which do nothing until they are called.
        foreach (var part in log.EraseUser("apps"))
            part();
        // Erased entries keep their row and number, with no writes left in them.
        Assert.Equal(
            ["{}", """{"v1/users/ben/apps/tirro":1}""", "{}"],
            file.Query("SELECT writes FROM commits ORDER BY number", static row => row.GetString(0)));
    }

    /// <summary>Paths are checked when they are written, but the name of an added value makes them longer.</summary>
    [Fact]
    public void ReportsAWriteWithALongPath()
    {
        using SqliteStore file = new(CloudFile);
        // Two names of 1500 characters make a path of 3001 with the separator.
        NodeWrite write = new([new('p', 1500), new('q', 1500)], 1L);
        file.Write(() =>
        {
            new CommitLog(file).Add("tree", [write]);
            return true;
        });
        List<NodeWrite> heard = [];
        // Starting after 0 includes the first entry, which has the number 1. The other callback
        // must not be called.
        new CommitLog(file, lastProcessed: 0).ProcessNew(
            (_, writes, _) => heard.AddRange(writes), static () => Assert.Fail());
        Assert.Equal(write.Path, Assert.Single(heard).Path);
    }

    [Fact]
    public void KeepsEntriesSinceTheLastBackup()
    {
        using SqliteStore file = new(CloudFile);
        CommitLog log = new(file);
        file.Write(() =>
        {
            for (var i = 0; i < 2200; i++)
                log.Add("tree", [new(["n"], new string('x', 32_000))]);
            return true;
        });
        Assert.Equal(1, First());
        log.Trim(2000);
        // Although 2000 is given, at least the entries from 1001 on stay.
        Assert.InRange(First(), 900, 1001);

        long First() => file.QueryNumber("SELECT MIN(number) FROM commits");
    }
}
