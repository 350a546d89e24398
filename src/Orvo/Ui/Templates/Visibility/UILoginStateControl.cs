namespace Orvo.UI.Visual;

/// <summary>Shows an object depending on whether the user is signed in. Users who are signed in without a mail address
/// are called anonymous.</summary>
public sealed class UILoginStateControl : IdentityViewModelComponent
{
    public bool VisibleWhenLoggedOut { get; set; }

    public bool VisibleWhenAnonymous { get; set; }

    public bool VisibleWhenLoggedIn { get; set; }

    public required SceneObject Target { get; set; }

    protected override void ModelDidUpdate(IUserIdentity? newValue)
    {
        Target.Active = newValue?.Uid is null ? VisibleWhenLoggedOut
            : string.IsNullOrEmpty(newValue.Email) ? VisibleWhenAnonymous
            : VisibleWhenLoggedIn;
        base.ModelDidUpdate(newValue);
    }
}
