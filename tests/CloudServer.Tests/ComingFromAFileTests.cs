/*
 * Follows a device whose data was in a local file and which then signs in to a server. The tests
 * check what is taken along, which secret opens the account at which place, and which place a
 * device uses when none is given. Open connects devices to the server from Prepare unless the
 * options name another place, and SignInAs signs them in.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class ComingFromAFileTests : DevicesTest
{
    [Fact]
    public async Task WhatSomebodyHasAchievedOnTheirComputerComesAlongOnce()
    {
        var device = Directory.CreateDirectory(Path.Combine(Folder, "a")).FullName;
        CloudOptions alone = new(CloudOptions.PlaceFor(device, null), device);
        string uid;
        // The file is closed at the end of this block, before the same device folder is opened
        // with the server.
        using (Cloud file = new(alone))
        {
            await SignInAs(file, "uid-1");
            uid = file.Accounts.CurrentUser!.Uid;
            await file.Accounts.SetNameAsync("Noa");
            await file.Database.Root.Child($"v1/users/{uid}/stars").SetValueAsync(7);
            await file.Workflows.Root.Child($"tov/attributes/{uid}/level").SetValueAsync("new");
            // This belongs to no single user, and so must not come along.
            await file.Database.Root.Child("v1/everybody").SetValueAsync(1);
        }

        var cloud = Open("a");
        Assert.Equal((uid, "Noa"), (cloud.Accounts.FormerUser?.Uid, cloud.Accounts.FormerUser?.DisplayName));
        await SignInAs(cloud, uid);
        // Once the data was taken over, there is no former user left to offer.
        Assert.Null(cloud.Accounts.FormerUser);
        Assert.Equal(7L, (await cloud.Database.Root.Child($"v1/users/{uid}/stars").GetValueAsync()).Value);
        Assert.Equal("new", (await cloud.Workflows.Root.Child($"tov/attributes/{uid}/level").GetValueAsync()).Value);
        Assert.False((await cloud.Database.Root.Child("v1/everybody").GetValueAsync()).Exists);

        // What is taken away there stays away.
        await cloud.Database.Root.Child($"v1/users/{uid}").RemoveValueAsync();
        // Signing in again must not fetch the removed values from the old file.
        await SignInAs(cloud, uid);
        Assert.False((await cloud.Database.Root.Child($"v1/users/{uid}").GetValueAsync()).Exists);
    }

    [Fact]
    public async Task WhoeverCannotWriteToTheirDiskIsSignedInAllTheSame()
    {
        var cloud = Open("a");
        // Takes the place of the draft of what is to be written.
        Directory.CreateDirectory(Path.Combine(
            Connection.FolderOf(Options("a").DeviceFolder, new(Place.Address)), "taken-along.new"));
        // A directory under the draft's name makes writing that file fail, yet the sign-in has to
        // succeed.
        await SignInAs(cloud, "uid-1");
        Assert.Equal("uid-1", cloud.Accounts.CurrentUser?.Uid);
    }

    [Fact]
    public async Task WhatOpensAnAccountHereOpensNothingElsewhere()
    {
        const string kept = "what the device keeps";
        var a = Open("a");
        // As devices did it before each server got a secret of its own.
        await SignInAs(a, "uid-1", kept);
        // With a file as the place, the secret is used as it is. A server gets one derived from
        // it, which differs from server to server.
        Assert.Equal(kept, Open(Options("b") with { Place = Path.Combine(Folder, "file.db") }).Accounts.SecretHere(kept));
        var own = a.Accounts.SecretHere(kept);
        using RunningServer other = new(Path.Combine(Folder, "other"));
        Assert.NotEqual(own, Open(Options("a") with { Place = other.Address }).Accounts.SecretHere(kept));
        // The account was created with the plain secret, so the derived one opens nothing until
        // the change below. Afterwards the two have swapped: the plain one is refused and the
        // derived one accepted.
        await Fails(CloudError.PermissionDenied, SignInAs(Open("c"), "uid-1", own));
        await a.Accounts.ChangeSecretAsync(kept);
        await Fails(CloudError.PermissionDenied, SignInAs(Open("c"), "uid-1", kept));
        await SignInAs(Open("c"), "uid-1", own);
    }

    [Fact]
    public void AServersAddressStaysUntilAnotherPlaceIsGiven()
    {
        const string server = "https://cloud.school.example";
        var own = Path.Combine(Folder, "cloud.db");
        // The refused address must not be remembered either, or the first null below would not
        // give the device's own file.
        Assert.Throws<CloudException>(() => CloudOptions.PlaceFor(Folder, "http://cloud.school.example"));
        // The calls run in order and each finds what the one before left in the folder. The server
        // is remembered for the following null; "other.db" ends that without being remembered
        // itself, so the last null gives the device's own file again.
        Assert.Equal(
            [own, server, server, "other.db", own],
            new[] { null, server, null, "other.db", null }.Select(given => CloudOptions.PlaceFor(Folder, given)));
    }

    protected override CloudPlace Prepare() => new RunningServer(Path.Combine(Folder, "server"));

    /// <summary>
    /// A cloud function exchanges the name and secret for a token, and the token signs in. The
    /// default secret is the same for all devices here, so a second sign-in with the same name
    /// reaches the same account.
    /// </summary>
    private static async Task SignInAs(Cloud cloud, string uid, string secret = "of this device")
    {
        Dictionary<string, object?> call = new() { ["uid"] = uid, ["secret"] = secret };
        await cloud.Accounts.SignInWithCustomTokenAsync(
            (string)(await cloud.Functions.CallAsync("authentication_getToken", call))["token"]);
    }
}
