using Tirro.Shell;

namespace Tirro.Accounts;

/// <summary>Taking one's progress along to the next computer.</summary>
internal static class AccountsFeature
{
    public static Feature Entry { get; } = new()
    {
        Pages = [AccountsPageScene.Entry],
        Lasting = [BuildLasting],
    };

    private static SceneObject BuildLasting()
    {
        AuthenticationController controller = new() { CreateDeviceTokenOnLogout = true };
        AccountAnalytics.Instance.Follow(controller);
        return new("Account")
        {
            controller, new AccountNotices { Controller = controller }, new LostSessionNotice { Controller = controller },
        };
    }
}
