/*
 * Checks how progress from a device's own database file comes along when the device starts to use
 * a server. The usual course is to sign in and write with a Cloud on the local file, dispose it,
 * open the same device folder at the server and sign in with the same uid. The tests then look at
 * the imported nodes, and at what happens after removal, sign-out, lost connections, a full server
 * or files that can't be written. SignInAs gets a token from a cloud function and signs in with
 * it.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class LocalFileImportTests : DevicesTest
{
    [Fact]
    public async Task ImportsLocalProgressOnce()
    {
        var device = Directory.CreateDirectory(Path.Combine(Folder, "a")).FullName;
        // Without a given location or a remembered server, the device uses its own file.
        CloudOptions alone = new(CloudOptions.ChooseLocation(device, null), device);
        string uid;
        using (Cloud file = new(alone))
        {
            await SignInAs(file, "uid-1");
            uid = file.Accounts.CurrentUser!.Uid;
            await file.Accounts.SetNameAsync("Noa");
            await file.Database.Root.Child($"v1/users/{uid}/stars").SetValueAsync(7);
            await file.Workflows.Root.Child($"tov/attributes/{uid}/level").SetValueAsync("new");
            // This node lies outside the learner's own, so it must not be imported.
            await file.Database.Root.Child("v1/everybody").SetValueAsync(1);
        }

        var cloud = Open("a");
        // Before the sign-in, the device offers the user of the local file. Once she has signed in
        // at the server, there is nobody left to offer.
        Assert.Equal((uid, "Noa"), (cloud.Accounts.LocalFileUser?.Uid, cloud.Accounts.LocalFileUser?.DisplayName));
        await SignInAs(cloud, uid);
        Assert.Null(cloud.Accounts.LocalFileUser);
        Assert.Equal(7L, (await cloud.Database.Root.Child($"v1/users/{uid}/stars").GetValueAsync()).Value);
        Assert.Equal("new", (await cloud.Workflows.Root.Child($"tov/attributes/{uid}/level").GetValueAsync()).Value);
        Assert.False((await cloud.Database.Root.Child("v1/everybody").GetValueAsync()).Exists);

        // Removed data doesn't return.
        await cloud.Database.Root.Child($"v1/users/{uid}").RemoveValueAsync();
        // Signing in again must not repeat the import, or the removed progress would reappear from
        // the local file.
        await SignInAs(cloud, uid);
        Assert.False((await cloud.Database.Root.Child($"v1/users/{uid}").GetValueAsync()).Exists);
    }

    /// <summary>Without the server, the device uses its own file again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task LoggingOutAtTheServerEndsTheLocalAccount(bool hasLeft)
    {
        var device = Directory.CreateDirectory(Path.Combine(Folder, "a")).FullName;
        CloudOptions alone = new(CloudOptions.GetLocalPath(device), device);
        string uid;
        using (Cloud file = new(alone))
            uid = (await file.Accounts.SignInAnonymouslyAsync()).Uid;
        var cloud = Open("a");
        await SignInAs(cloud, uid);
        // The device writes this file some time after the sign-in. Closing it earlier could leave
        // the local account untouched for a reason that has nothing to do with the sign-out.
        await Until(
            () => File.Exists(Path.Combine(ServerLink.GetServerFolder(device, new(Place.Address)), "came-along")));
        if (hasLeft)
            await cloud.Accounts.SignOutAsync();
        Close(cloud);
        using Cloud later = new(alone);
        // After a sign-out at the server, the local file has no user either. Without one, the same
        // user is still signed in there.
        Assert.Equal(hasLeft ? null : uid, later.Accounts.CurrentUser?.Uid);
    }

    [Fact]
    public async Task ImportsYearsOfProgress()
    {
        // 100 events of 60,000 characters make six million, far more than in the other tests here.
        var years = Enumerable.Range(0, 100).ToDictionary(
            static i => $"event{i}", static i => new Dictionary<string, object> { ["song"] = new string('x', 60_000) });
        var options = Options("a");
        CloudOptions alone = new(Path.Combine(options.DeviceFolder, "cloud.db"), options.DeviceFolder);
        string uid;
        using (Cloud file = new(alone))
        {
            await SignInAs(file, "uid-1");
            uid = file.Accounts.CurrentUser!.Uid;
            await file.Database.Root.Child($"v1/users/{uid}").SetValueAsync(
                new Dictionary<string, object> { ["events"] = years, ["stars"] = 7, ["songs"] = new[] { "a", "b" } });
            await file.Workflows.Root.Child($"tov/attributes/{uid}/level").SetValueAsync("new");
        }

        var cloud = Open(options);
        await SignInAs(cloud, uid);
        var came = await cloud.Database.Root.Child($"v1/users/{uid}").GetValueAsync();
        Assert.Equal(100, came.Child("events").Children.Count());
        // The full length shows that no event was cut on the way.
        Assert.Equal(60_000, (came.Child("events/event99/song").Value as string)?.Length);
        Assert.Equal(7L, came.Child("stars").Value);
        Assert.Equal(["a", "b"], came.Child("songs").Children.Select(static c => c.Value));
        Assert.Equal("new", (await cloud.Workflows.Root.Child($"tov/attributes/{uid}/level").GetValueAsync()).Value);
    }

    [Fact]
    public async Task ImportedProgressIsAvailableAtOnce()
    {
        var options = Options("a");
        string uid;
        using (Cloud file = new(options with { Location = CloudOptions.GetLocalPath(options.DeviceFolder) }))
        {
            await SignInAs(file, "uid-1");
            uid = file.Accounts.CurrentUser!.Uid;
            await file.Database.Root.Child($"v1/users/{uid}").SetValueAsync(
                new Dictionary<string, object> { ["stars"] = 7, ["songs"] = new[] { "a", "b" } });
        }

        var cloud = Open(options);
        await SignInAs(cloud, uid);
        // From here on, the device has to answer from what it holds itself.
        cloud.SimulatesOffline = true;
        var own = cloud.Database.Root.Child($"v1/users/{uid}");
        Assert.Equal(7L, (await own.GetCachedValueAsync()).Child("stars").Value);
        // Not awaited yet, because the write can only arrive when the device is online again.
        var change = own.Child("stars").SetValueAsync(8);
        cloud.SimulatesOffline = false;
        await change;
        // The new stars and the untouched songs both have to be there, so the write from offline
        // was added to the import and didn't replace it.
        var arrived = await own.GetValueAsync();
        Assert.Equal(8L, arrived.Child("stars").Value);
        Assert.Equal(["a", "b"], arrived.Child("songs").Children.Select(static c => c.Value));

        // The server is restored from a backup that is older than the account.
        Close(cloud);
        // The pattern also matches the files that SQLite keeps beside a database.
        foreach (var file in Directory.GetFiles(Path.Combine(Folder, "server"), "cloud.db*"))
            File.Delete(file);
        cloud = Open("a");
        await SignInAs(cloud, uid);
        // The value is 7 and not 8: it is imported from the local file again, and that never saw
        // the later change.
        Assert.Equal(7L, (await cloud.Database.Root.Child($"v1/users/{uid}/stars").GetValueAsync()).Value);
    }

    /// <summary>The files are the local one from before there was a server, and a damaged copy of the server's
    /// nodes.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task ADeletedUserLeavesNoProgressInTheFilesOfADevice(bool keepsAccount)
    {
        var options = Options("a");
        using (Cloud file = new(options with { Location = CloudOptions.GetLocalPath(options.DeviceFolder) }))
        {
            foreach (var uid in new[] { "noa", "ben" })
            {
                await SignInAs(file, uid);
                await file.Database.Root.Child($"v1/users/{uid}/playlist").SetValueAsync($"songs of {uid}");
            }
        }

        var cloud = Open(options);
        await SignInAs(cloud, "ben");
        await cloud.Database.Root.Child("v1/users/ben").GetCachedValueAsync();
        await Until(() => File.Exists(Path.Combine(cloud.Folder, "came-along")));
        Close(cloud);
        // The damaged copy still contains her texts, so deleting the traces can't depend on
        // reading the table.
        Damage(Path.Combine(cloud.Folder, "calls.db"), "calls");

        cloud = Open("a");
        // More than one trace has to exist beforehand, or finding none at the end would prove
        // nothing.
        Assert.True(FindTraces("songs of ben", "a").Count() > 1);
        if (keepsAccount)
        {
            // The server has no copy of her progress yet.
            await cloud.DeleteTracesAsync("noa", keepsAccount);
            await cloud.Accounts.SignOutAsync();
            await cloud.DeleteTracesAsync("ben", keepsAccount);
        }
        else
        {
            await cloud.Accounts.DeleteAsync();
        }

        Close(cloud);
        Assert.Empty(FindTraces("songs of ben", "a"));
        // The other user's progress stays in both cases. With keepsAccount, the local file holds
        // the one copy of it.
        Assert.NotEmpty(FindTraces("songs of noa", "a"));
    }

    [Fact]
    public async Task RepeatsAFailedImportAtTheNextStart()
    {
        var options = Options("a");
        using (Cloud file = new(options with { Location = CloudOptions.GetLocalPath(options.DeviceFolder) }))
        {
            await SignInAs(file, "uid-1");
            await file.Database.Root.Child("v1/users/uid-1/stars").SetValueAsync(7);
        }

        // The server has no room until it is started again.
        var server = ((RunningServer)Place).Core;
        // A temporary trigger belongs to the connection and is gone when the database is opened
        // again. Until then, it makes each insertion into maps fail.
        await server.RunAsync(() => server.Store.Execute("""
            CREATE TEMP TRIGGER full BEFORE INSERT ON main.maps
                BEGIN SELECT RAISE(ABORT, 'database or disk is full'); END
            """));
        var cloud = Open(options);
        await SignInAs(cloud, "uid-1");
        // The sign-in itself succeeds, although nothing could be imported.
        Assert.False((await cloud.Database.Root.Child("v1/users/uid-1/stars").GetValueAsync()).Exists);
        Close(cloud);
        // There is no new sign-in here: the user is still known, and opening the device is enough
        // to repeat the import.
        cloud = Open("a");
        Assert.Equal(7L, (await cloud.Database.Root.Child("v1/users/uid-1/stars").GetValueAsync()).Value);
    }

    [Fact]
    public async Task SigningInSurvivesADisconnectionDuringTheImport()
    {
        var options = Options("a");
        using (Cloud file = new(options with { Location = CloudOptions.GetLocalPath(options.DeviceFolder) }))
        {
            await SignInAs(file, "uid-1");
            await file.Database.Root.Child("v1/users/uid-1/stars").SetValueAsync(7);
            await file.Accounts.SignOutAsync();
        }

        var cloud = Open(options);
        Task signingIn;
        using (Backend.SqliteStore kept = new(Path.Combine(cloud.Folder, "calls.db")))
        {
            // Locks the local file, so that the import has to wait.
            kept.Execute("BEGIN IMMEDIATE");
            signingIn = SignInAs(cloud, "uid-1");
            // A session code shows that the server has accepted the sign-in, so the connection is
            // lost during the import and not before.
            await Until(() => cloud.Accounts.SessionCode.Length > 0);
            cloud.SimulatesOffline = true;
            await Until(() => !cloud.IsConnected);
            cloud.SimulatesOffline = false;
            await Until(() => cloud.IsConnected);
        }

        // Awaited after the block, since the lock is released when the store is disposed. Inside
        // it, this would wait for the lock that the test holds itself.
        await signingIn;
        var stars = cloud.Database.Root.Child("v1/users/uid-1/stars");
        Assert.Equal(7L, (await stars.GetValueAsync()).Value);
    }

    [Fact]
    public async Task SigningInSucceedsOnAReadOnlyDisk()
    {
        var cloud = Open("a");
        // Blocks the paths of the files that are about to be written.
        foreach (var file in new[] { "session.new", "came-along.new" })
            Directory.CreateDirectory(Path.Combine(cloud.Folder, file));
        await SignInAs(cloud, "uid-1");
        Assert.Equal("uid-1", cloud.Accounts.CurrentUser?.Uid);
    }

    [Fact]
    public async Task ASecretIsValidForOneServerOnly()
    {
        const string kept = "what the device keeps";
        var a = Open("a");
        // With a file as its location, the device gets its secret back unchanged.
        Assert.Equal(
            kept, Open(Options("b") with { Location = Path.Combine(Folder, "file.db") }).Accounts.SecretForServer(kept));
        var own = a.Accounts.SecretForServer(kept);
        using RunningServer other = new(Path.Combine(Folder, "other"));
        // The same device folder with another server yields another secret and another device
        // token.
        var elsewhere = Open(Options("a") with { Location = other.Address });
        Assert.NotEqual(own, elsewhere.Accounts.SecretForServer(kept));
        Assert.NotEqual(a.DeviceToken, elsewhere.DeviceToken);
        // This sign-in ties the account to the secret made for this server. Another device is
        // refused with the plain one, but gets in with the derived one.
        await SignInAs(a, "uid-1", own);
        await Fails(CloudError.PermissionDenied, SignInAs(Open("c"), "uid-1", kept));
        await SignInAs(Open("c"), "uid-1", own);
    }

    [Fact]
    public void RemembersTheAddressOfAServerOnceItHasAnswered()
    {
        const string server = "https://cloud.school.example";
        var own = Path.Combine(Folder, "cloud.db");
        Assert.Throws<CloudException>(() => CloudOptions.ChooseLocation(Folder, "http://cloud.school.example"));
        // The places are chosen one after the other. The address in the middle isn't remembered
        // just because it was given, so the last choice is the local file again.
        Assert.Equal([own, server, own], new[] { null, server, null }.Select(PlaceFor));
        new CloudOptions(server, Folder).SaveServerUrl();
        File.AppendAllText(Path.Combine(Folder, "cloud-address"), "\n");
        // The saved address is found despite the added line break. Giving a file instead wins over
        // it and also makes the device forget it, as the last choice shows.
        Assert.Equal([server, "other.db", own], new[] { null, "other.db", null }.Select(PlaceFor));
        // Contents after a power failure.
        foreach (var damaged in new[] { "\0\0\0\0", "https://\0\0", "school", "http://cloud.school.example" })
        {
            // Whatever isn't a complete https address is ignored, and the device falls back to its
            // own file.
            File.WriteAllText(Path.Combine(Folder, "cloud-address"), damaged);
            Assert.Equal(own, PlaceFor(null));
        }

        string PlaceFor(string? given) => CloudOptions.ChooseLocation(Folder, given);
    }

    protected override TestCloudLocation Prepare() => new RunningServer(Path.Combine(Folder, "server"));

    /// <summary>
    /// An account accepts the secret it was first used with, so tests that sign in the same uid
    /// twice rely on the default staying the same.
    /// </summary>
    private static async Task SignInAs(Cloud cloud, string uid, string secret = "of this device")
    {
        Dictionary<string, object?> call = new() { ["uid"] = uid, ["secret"] = secret };
        await cloud.Accounts.SignInWithCustomTokenAsync(
            (string)(await cloud.Functions.CallAsync("authentication_getToken", call))["token"]);
    }
}
