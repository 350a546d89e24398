/*
 * Checks that a server doesn't start on a database with another format version, and that the
 * device stays signed in meanwhile. The test lowers the stored version by one, opens the device,
 * then restores the version and finds the old value again. The device is closed before each
 * change, so that no server is using the database.
 */
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class OtherVersionTests : DevicesTest
{
    /// <summary>
    /// Has to be set before the first device is opened, because Prepare chooses the storage by it.
    /// </summary>
    private string? _postgres;

    /// <summary>In an empty database, all learners would be signed out, and their devices would delete their
    /// copies.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task AServerLeavesTheDatabaseOfAnEarlierVersionUnchanged(bool isPostgres)
    {
        _postgres = isPostgres ? Postgres.Database() : null;
        var device = await SignedIn("a");
        await device.Database.Root.Child("n").SetValueAsync(7);
        // The server ends with its last device.
        Close(device);
        ChangeVersion(-1);
        device = Open("a");
        Assert.Null(((RunningServer)Place).Core);
        Assert.NotNull(device.Accounts.CurrentUser);
        Close(device);
        ChangeVersion(+1);
        Assert.Equal(7L, (await Open("a").Database.Root.Child("n").GetValueAsync()).Value);
    }

    protected override TestCloudLocation Prepare() =>
        _postgres is null ? new RunningServer(Folder) : new RunningServer(Folder, "--Cloud:Postgres", _postgres);

    private void ChangeVersion(int by)
    {
        if (_postgres is not null)
        {
            Postgres.Execute(_postgres, $"UPDATE format SET version = version + {by}");
            return;
        }

        using Backend.SqliteStore store = new(CloudFile);
        // SQLite keeps this number in the file itself.
        store.Execute($"PRAGMA application_id = {store.QueryNumber("PRAGMA application_id") + by}");
    }
}
