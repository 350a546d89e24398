using Backend;
using Modules.Init;

namespace Tirro.Accounts;

/// <summary>The providers with which users can sign in.</summary>
[Flags]
public enum FBAuthProviders
{
    /// <summary>A provider that isn't in this list.</summary>
    Unspecified = 1,
    Anonymous = 2,
    Email = 4,
    Google = 8,
    Apple = 16,
    GooglePlayGames = 32,
}

public static class FBAuthProvidersExtensions
{
    /// <summary>Converts the ids of sign-in providers, such as "google.com".</summary>
    public static List<FBAuthProviders> MapSignInProviders(this IEnumerable<string> providers) =>
    [
        .. providers.Select(static id => id switch
        {
            "anonymous" => FBAuthProviders.Anonymous,
            "password" => FBAuthProviders.Email,
            "google.com" => FBAuthProviders.Google,
            "apple.com" => FBAuthProviders.Apple,
            "playgames.google.com" => FBAuthProviders.GooglePlayGames,
            _ => FBAuthProviders.Unspecified,
        }),
    ];
}

/// <summary>Shows objects only to users of certain sign-in providers. They are hidden until the provider is
/// known.</summary>
public sealed class UIVisibilityFBAuthProviderModifier : LifecycleBehaviour
{
    private List<FBAuthProviders> _mappedProviders = [];

    public FBAuthProviders VisibleToProviders { get; init; }

    /// <summary>The providers whose users don't see the objects, even if <see cref="VisibleToProviders"/> lists
    /// them.</summary>
    public FBAuthProviders InvisibleToProviders { get; init; }

    public IReadOnlyList<SceneObject> GameObjects { get; init; } = [];

    public void Refresh() => UpdateVisibility(
        _mappedProviders.Exists(provider => VisibleToProviders.HasFlag(provider))
        && !_mappedProviders.Exists(provider => InvisibleToProviders.HasFlag(provider)));

    public void UpdateVisibility(bool visible)
    {
        foreach (var target in GameObjects)
            target.Active = visible;
    }

    public void ProvidersResolved(IEnumerable<string> providers) => _mappedProviders = providers.MapSignInProviders();

    /// <summary>Reads the providers from this device. Asking the cloud would show a row late, and move what the learner
    /// is about to click.</summary>
    public void OnAuthResolved(Backend.Accounts auth)
    {
        if (auth.CurrentUser is not { Email.Length: > 0 } user)
            return;
        ProvidersResolved(user.Providers);
        Refresh();
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        ServiceManager.Get<IAuthenticatedUser>().Then(user => SubscribeUntilDestroy(user, identity =>
        {
            if (identity is { IsRegistered: true })
                ServiceManager.Get<Cloud>().Then(cloud => OnAuthResolved(cloud.Accounts));
        }));
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        Refresh();
    }
}
