using Tirro.Shell;

namespace Tirro.Accounts;

/// <summary>The account's page, and what watches the account while the program runs.</summary>
internal static class AccountsFeature
{
    public static Feature Entry { get; } = new()
    {
        Pages = [AccountsPageScene.Entry],
        PersistentObjects = [BuildLasting],
    };

    private static SceneObject BuildLasting()
    {
        AuthenticationController controller = new() { CreateDeviceTokenOnLogout = true };
        AccountAnalytics.Instance.Subscribe(controller);
        return new("Account")
        {
            controller, new AccountNotices { Controller = controller },
            new LostSessionNotice { Controller = controller },
        };
    }
}
