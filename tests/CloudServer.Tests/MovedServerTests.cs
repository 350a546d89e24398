/*
 * Checks that a device keeps its session and its unsent changes when its server comes back at
 * another address with the same data. The value 8 is written while the server rests, so only the
 * device knows it. A server with other data is tried first and must get neither.
 */
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class MovedServerTests : DevicesTest
{
    private string ServerFolder => Path.Combine(Folder, "server");

    [Fact]
    public async Task AGuestGoesOnWhenTheServerHasAnotherAddress()
    {
        var cloud = await SignedIn("a");
        var uid = cloud.Accounts.CurrentUser!.Uid;
        var stars = cloud.Database.Root.Child($"v1/users/{uid}/stars");
        await stars.SetValueAsync(7);
        Place.Rest();
        // Without this wait, the 8 could still reach the old server.
        await Until(() => !cloud.IsConnected);
        stars.SetValueAsync(8).LogErrors();
        Close(cloud);

        // Another server neither gets the session nor the changes.
        using RunningServer other = new(Path.Combine(Folder, "other")), moved = new(ServerFolder);
        var stranger = Open(Options("a") with { Location = other.Address });
        Assert.Null(stranger.Accounts.CurrentUser);
        Close(stranger);

        var again = Open(Options("a") with { Location = moved.Address });
        Assert.Equal(uid, again.Accounts.CurrentUser?.Uid);
        Assert.Equal(8L, (await again.Database.Root.Child($"v1/users/{uid}/stars").GetValueAsync()).Value);
    }

    protected override TestCloudLocation Prepare() => new RunningServer(ServerFolder);
}
