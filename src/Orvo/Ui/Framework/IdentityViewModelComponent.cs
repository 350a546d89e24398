namespace Orvo.UI;

/// <summary>A component whose model is the signed-in user.</summary>
public class IdentityViewModelComponent : ViewModelComponent<IUserIdentity?>;
