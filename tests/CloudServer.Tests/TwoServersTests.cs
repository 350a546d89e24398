/*
 * Runs two servers on one Postgres database and checks that accounts, node changes and messages
 * from a client of one reach a client of the other.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class TwoServersTests : DevicesTest
{
    /// <summary>
    /// Field initialisers run before the base constructor, so Prepare can read the name even when
    /// called from there.
    /// </summary>
    private readonly string _database = Postgres.Database();

    [Fact]
    public async Task ServersSharingADatabaseFormOneCloud()
    {
        using RunningServer other = new(Path.Combine(Folder, "other"), "--Cloud:Postgres", _database);
        var (here, there) = (Open("here"), Open(Options("there") with { Location = other.Address }));
        await here.Accounts.CreateUserAsync(new("noa@example.org", "four strings"));
        // The capital N checks that sign-in ignores the case of the address.
        var user = await there.Accounts.SignInAsync(new("Noa@example.org", "four strings"));
        Assert.Equal(here.Accounts.CurrentUser?.Uid, user.Uid);

        // The second server is notified of nodes, messages and accounts.
        List<object?> heard = [];
        var node = $"v1/users/{user.Uid}";
        there.Database.Root.Child(node).ValueChanged += e => { lock (heard) heard.Add(e.Snapshot?.Value); };
        there.Messaging.MessageReceived += m => { lock (heard) heard.Add(m.Text); };
        // Waiting for the initial null proves that the subscription works before anything is
        // written. Otherwise "progress" could arrive as the initial value, and the count would
        // never reach 2.
        await Until(() => heard.Count == 1);
        await here.Database.Root.Child(node).SetValueAsync("progress");
        await Until(() => heard.Count == 2);
        CloudMessage message = new(null, "Practise!", new Dictionary<string, string>());
        await here.Messaging.SendAsync(await there.Messaging.GetTokenAsync(), message);
        await Until(() => heard.Count == 3);
        Assert.Equal([null, "progress", "Practise!"], heard);
        await here.Accounts.DeleteAsync();
        await Until(() => there.Accounts.CurrentUser is null);
    }

    protected override TestCloudLocation Prepare() => new RunningServer(Folder, "--Cloud:Postgres", _database);
}
