/*
 * Writes the build's version, and below it the user's id, into a text label. Waking first writes
 * the version with an empty id, then waits for the user service, whose changes rewrite the label
 * until this object is destroyed.
 */
using Modules.BuildAutomation;
using Modules.Init;

namespace Tirro.Shell;

/// <summary>Shows the version, and the code by which support recognises the learner.</summary>
public sealed class AppVersionInfo : Behaviour
{
    private readonly Action<IUserIdentity?> _onUserChanged;
    private IAuthenticatedUser? _user;

    public AppVersionInfo() => _onUserChanged = user => UpdateText(user?.CommonUserId);

    public TextLabel? TextComponent { get; set; }

    /// <summary>Whether only the version is shown.</summary>
    public bool HideUid { get; init; }

    public void UpdateText(string? uid) =>
        TextComponent?.Text = BuildInfo.Load().FullInfo + (HideUid ? "" : $"\n{uid}");

    protected override void WakeStep()
    {
        TextComponent ??= Object.Get<TextLabel>();
        UpdateText(null);
        ServiceManager.DependOn<IAuthenticatedUser>(typeof(AppVersionInfo)).Then(user =>
        {
            // The service can arrive after destruction. Subscribing then would leave a handler
            // that DestroyStep no longer removes.
            if (!Exists)
                return;
            _user = user;
            _user.Subscribe(_onUserChanged, ObservableSubscription.Hot);
        });
    }

    protected override void DestroyStep() => _user?.Unsubscribe(_onUserChanged);
}
