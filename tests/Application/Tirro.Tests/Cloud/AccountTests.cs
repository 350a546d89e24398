/*
 * Drives the account service end to end on simulated devices and checks the resulting user,
 * session owner or error text. Each test launches a device before it asks ServiceManager for a
 * service, then starts an operation and waits for its promise or for an observable to change.
 * Session ownership is read in two ways: from the session object, and from the "owner" node of the
 * user's profile, where the claim is stored. Errors are provoked by bad input, by the state of the
 * account or through the simulated cloud.
 */
using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;
using Tirro.Accounts;

namespace Tirro.Tests;

public sealed class AccountTests : LaunchedDevicesTest
{
    private sealed class TestCredentials(string username, string password) : IUsernamePasswordCredentials
    {
        public string Username => username;

        public string Password => password;

        public EmailCredential GetFirebaseLoginCredential() => new(username, password);
    }

    private static readonly TestCredentials Ann = new("ann@example.org", "four strings");

    /// <summary>
    /// Looks the service up at each access instead of keeping it, so a test that launches a second
    /// device does not go on using a reference taken before that launch.
    /// </summary>
    private IAuthenticationService Accounts => Wait(ServiceManager.Get<IAuthenticationService>());

    [Fact]
    public void SigningInOnAnotherDeviceTakesOverTheSession()
    {
        var (phone, tablet) = (AddDevice("a"), AddDevice("b"));
        var first = Launch(phone);
        var linked = Wait(Accounts.LinkCredentials(Ann));
        // Linking must keep the uid from the launch and only add the email address, otherwise the
        // data of the first account would be lost to the user.
        Assert.Equal((first?.Uid, Ann.Username), (linked?.Uid, linked?.Email));
        var session = Wait(ServiceManager.Get<IExclusiveSession>());
        // The phone has to own the session first. Otherwise the later wait for
        // !session.Value.IsOwner could be met by a session that never had it.
        Host.WaitUntil(() => session.Value.IsOwner);
        Wait(phone.SettleAsync());

        // Simulates the second device in this process. The services above keep running, as on the first one.
        Host.Stage.Preferences.DeleteAll();
        Launch(tablet);
        var second = Wait(Accounts.SignIn(Ann));
        Assert.Equal(first?.Uid, second?.Uid);
        var taken = Wait(ServiceManager.Get<IExclusiveSession>());
        Host.WaitUntil(() => taken.Value.IsOwner && !session.Value.IsOwner);
        // The phone must not only lose the session but also learn who holds it now, so both sides
        // name the same owner.
        Assert.Equal(taken.Value.Session.owner, session.Value.Session.owner);
        session.Renew();
        Host.WaitUntil(() => session.Value.IsOwner && !taken.Value.IsOwner);
    }

    [Fact]
    public void RetriesAFailedSessionClaimAndReportsTheOwner()
    {
        var cloud = AddDevice("a");
        Launch(cloud);
        var owner = Wait(ServiceManager.Get<FirebaseUserProfile>()).Value!.Child("owner");
        // Puts another device's claim in place before the session service is requested.
        Wait(owner.SetRawJsonValueAsync("""{"deviceName":"Tablet","timestamp":"2031","owner":"other"}"""));
        // A returned task decides the outcome of a call, null lets it pass. Only writes fail here,
        // so the session can still read the stored owner but cannot replace it.
        cloud.Interceptor = call => call.StartsWith("write", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.Network, "Broken."))
            : null;
        var session = Wait(ServiceManager.Get<IExclusiveSession>());
        Host.WaitUntil(() => session.Value.Session.deviceName == "Tablet");
        Assert.False(session.Value.IsOwner);
        cloud.Interceptor = null;
        session.Renew();
        // Reads the node itself, because only the stored device name shows that the repeated claim
        // reached the database.
        Host.WaitUntil(() => Wait(owner.GetValueAsync()).Child("deviceName").Value is "Test");
        Assert.True(session.Value.IsOwner);
    }

    [Fact]
    public void AUserIsNewOnlyAfterSigningUp()
    {
        Launch(AddDevice("a"));
        var user = Wait(ServiceManager.Get<IAuthenticatedUser>());
        var created = Wait(Accounts.SignUp(Ann));
        Host.WaitUntil(() => user.Value?.Uid == created?.Uid);
        Assert.True(user.Value?.IsNew);
        var again = Accounts.SignUp(Ann);
        Host.WaitUntil(() => again.IsRejected);
        Wait(Accounts.SignOut(switchToAnonymous: false));
        // Waiting for null first makes sure that the later wait for the same uid is met by the new
        // sign-in and not by the old value.
        Host.WaitUntil(() => user.Value is null);
        Host.Step(61);
        Wait(Accounts.SignIn(Ann));
        Host.WaitUntil(() => user.Value?.Uid == created?.Uid);
        Assert.False(user.Value?.IsNew);
    }

    [Fact]
    public void ExplainsEachErrorInPlainWords()
    {
        var cloud = AddDevice("a");
        Launch(cloud);
        // The right address with a wrong password. It fails as a sign-up because the address is
        // taken, and as a sign-in because the password differs.
        TestCredentials mistyped = new(Ann.Username, "five strings");
        Fails("Please check the email address and try again.", () => Accounts.SignUp(new TestCredentials("ann", "four strings")));
        Fails("Please type in an email address.", () => Accounts.SignUp(new TestCredentials("", "four strings")));
        Fails("Please check the email address and try again.",
            () => Accounts.SignUp(new TestCredentials("ann@home", "four strings")));
        Fails("Please type in an email address.", () => Reset(""));
        // The order of the calls matters: up to the LinkCredentials call below no account has this
        // address, afterwards one does.
        Fails("No user found with this email.", () => Reset(Ann.Username));
        Fails("Access denied.", () => Accounts.SignIn(new GoogleCredential("token", null)));
        Fails("Login failed.", () => Accounts.SignInWithToken("a guess"));
        Fails("Please choose a password of at least 6 characters.",
            () => Accounts.SignUp(new TestCredentials("b@c.example", "4")));
        Fails("No user found with this email.", () => Accounts.SignIn(Ann));
        Wait(Accounts.LinkCredentials(Ann));
        Fails("Error – Credential is already linked to this provider.", () => Accounts.LinkCredentials(Ann));
        Fails("An account with this email already exists.", () => Accounts.SignUp(mistyped));
        Fails("Empty email or password.", () => Accounts.SignIn(new TestCredentials(Ann.Username, "")));
        Fails("Oops, your email or password was incorrect.", () => Accounts.ReAuthenticate(mistyped));
        Directory.CreateDirectory(Path.Combine(Host.Folders.Data, "a"));
        // A plain file takes the path of the outbox, so the reset email fails with an error that
        // only gets the general text.
        File.WriteAllText(Path.Combine(Host.Folders.Data, "a", "outbox"), "No folder.");
        Fails("Oops, something went wrong. Please try again.", () => Reset(Ann.Username));
        // Runs four times, for i = 1 to 4, after the failed ReAuthenticate above. After that even
        // the right password is refused.
        for (var i = 1; i < 5; i++)
            Fails("Oops, your email or password was incorrect.", () => Accounts.SignIn(mistyped));
        Fails("That's a lot of tries. Please wait a little, then try again.", () => Accounts.SignIn(Ann));
        cloud.SimulatesOffline = true;
        Fails("Network error. Please try again.", () => Accounts.SignIn(Ann));

        Promise<IUserIdentity?> Reset(string address) =>
            Accounts.SendPasswordResetEmail(address).Then(static () => (IUserIdentity?)null);

        // Waits for the end of the call, not for its success: a call that succeeds has no
        // CloudException as its error and so fails the type check.
        void Fails(string words, Func<Promise<IUserIdentity?>> call)
        {
            var attempt = call();
            Host.WaitUntil(() => !attempt.IsPending);
            Assert.Equal(words, new ErrorMessageWrapper().GetWrappedCopy(Assert.IsType<CloudException>(attempt.Error)));
        }
    }

    [Fact]
    public void DeletingAnAccountDeletesItsProfile()
    {
        var cloud = AddDevice("a");
        var user = Launch(cloud);
        var profile = Wait(ServiceManager.Get<FirebaseUserProfile>());
        Wait(profile.Value!.Child("model/streak").SetValueAsync(3));
        Wait(Accounts.DeleteAccount().Then(static () => true));
        Host.WaitUntil(() => profile.Value is null);
        Assert.Null(cloud.Accounts.CurrentUser);
        // Going back to an anonymous user after the deletion must create a new account, not revive
        // the deleted uid.
        Assert.NotEqual(user?.Uid, Wait(Accounts.SignOut(switchToAnonymous: true))?.Uid);
    }
}
