namespace Orvo.UI;

/// <summary>Over the signed-in user.</summary>
public class IdentityViewModelComponent : ViewModelComponent<IUserIdentity?>;
