namespace Backend.Tests;

public sealed class CommitLogTests : DevicesTest
{
    /// <summary>A device may choose its uid, and must not take from others what they have yet to hear.</summary>
    [Fact]
    public void WhoeverIsForgottenTakesNobodyElsesNewsAlong()
    {
        using CloudFile file = new(CloudFile);
        CommitLog log = new(file);
        string[][] paths =
            [["v1", "users", "apps", "name"], ["v1", "users", "ben", "apps", "tirro"], ["attributes", "apps"]];
        file.Write(() =>
        {
            foreach (var path in paths)
                log.Add("tree", [new(path, 1L)]);
            return true;
        });
        log.Follow(static (_, _) => { }, static () => { });
        foreach (var part in log.Forget("apps"))
            part();
        Assert.Equal(
            ["{}", """{"v1/users/ben/apps/tirro":1}""", "{}"],
            file.Rows("SELECT writes FROM commits ORDER BY number", static row => row.GetString(0)));
    }
}
