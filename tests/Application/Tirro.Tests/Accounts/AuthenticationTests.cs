/*
 * Runs the AuthenticationController on simulated devices through sign-up, log-in, logout and
 * deletion, and checks which objects a modifier shows for an account. A test launches a device
 * first and then calls CreateController, which puts the controller on a page and writes its events
 * to _events. As they all go to one list, a test can compare their order as well as their text.
 */
using Modules.Init;
using Tirro.Accounts;

namespace Tirro.Tests;

public sealed class AuthenticationTests : LaunchedDevicesTest
{
    private const string Address = "ann@example.org";
    private const string Password = "four strings";

    private readonly List<string> _events = [];

    /// <summary>
    /// The flag decides whether a logout leaves a device token behind. The step lets the page load
    /// before the controller is used.
    /// </summary>
    private AuthenticationController CreateController(bool keepsToken = true)
    {
        AuthenticationController controller = new()
        {
            CreateDeviceTokenOnLogout = keepsToken,
            OnSignupSuccess = { email => _events.Add("signed up " + email) },
            OnCredentialsLinkedToAnonymousAccount = { () => _events.Add("linked") },
            OnLoginSuccess = { email => _events.Add("logged in " + email) },
            OnError = { error => _events.Add(error.Message) },
        };
        Page.Add(new SceneObject("Account") { controller });
        Host.Stage.Scenes.Load("Accounts", Page);
        Host.Step();
        return controller;
    }

    [Fact]
    public void QueuesOperationsAndReportsEachFailureOnce()
    {
        Launch(AddDevice("a"));
        var controller = CreateController();
        // All three start without waiting for each other, so the controller has to queue them. The
        // first creates the account, the second then finds the address taken and the third fails
        // at the password. In another order, the messages would differ.
        var (first, second, third) = (
            controller.SignUpAsync(Address, Password), controller.SignUpAsync(Address, Password),
            controller.LogInAsync(Address, "a guess"));
        Wait(Task.WhenAll(first, second, third));
        Assert.Equal(
            [
                $"signed up {Address}", "linked", "The email address is already in use by another account.",
                "The password is invalid or the user does not have a password.",
            ],
            _events);
        // The last operation failed, so its error remains as the phase, yet nothing is left
        // pending.
        Assert.Equal((AuthenticationPhase.Error, false), (controller.Phase, controller.Value.Pending));
        Assert.DoesNotContain(Host.Log, static line => line.Text.Contains(Password));
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void DoesNotSignInAgainAfterALogoutOrDeletion(bool isDeleted, bool keepsToken)
    {
        var cloud = AddDevice("a");
        var first = Launch(cloud);
        var controller = CreateController(keepsToken);
        Wait(controller.SignUpAsync(Address, Password));
        if (isDeleted)
            controller.DeleteAccount();
        else
            controller.LogOut();
        // Neither call returns a task to wait for, so the end is seen by Pending.
        Host.WaitUntil(() => !controller.Value.Pending);
        var device = Wait(ServiceManager.Get<AuthenticatedDevice>());
        // An identity stays on the device only after a logout that keeps the token, and it is that
        // of the current user. A deletion removes it even if keepsToken is true.
        Assert.Equal(keepsToken && !isDeleted ? cloud.Accounts.CurrentUser?.Uid : null, device.StoredIdentity?.uid);
        // Ends the session in the cloud as well, so the next launch can't simply continue it. The
        // launch must then not bring back the user of the first one.
        Wait(cloud.Accounts.SignOutAsync());
        Assert.NotEqual(first?.Uid, Launch(cloud)?.Uid);
    }

    /// <summary>
    /// An invisible provider outweighs a visible one: "password google.com" hides what "password"
    /// alone shows. In the last case "Apple.com" with a capital isn't taken for Apple.
    /// </summary>
    [Theory]
    [InlineData(FBAuthProviders.Email, FBAuthProviders.Google, "password", true)]
    [InlineData(FBAuthProviders.Email, FBAuthProviders.Google, "password google.com", false)]
    [InlineData(FBAuthProviders.Email | FBAuthProviders.Apple, default(FBAuthProviders), "Apple.com", false)]
    public void ShowsObjectsByTheProvidersOfTheAccount(
        FBAuthProviders visible, FBAuthProviders invisible, string providers, bool isShown)
    {
        Launch(AddDevice("a"));
        SceneObject shown = new("Shown");
        UIVisibilityFBAuthProviderModifier modifier = new()
        {
            VisibleToProviders = visible, InvisibleToProviders = invisible, GameObjects = [shown],
        };
        Show(new SceneObject("Modifier") { modifier }, shown);
        // The object stays hidden as long as the providers aren't known.
        Assert.False(shown.Active);
        modifier.ProvidersResolved(providers.Split(' '));
        modifier.Refresh();
        Assert.Equal(isShown, shown.Active);
    }
}
