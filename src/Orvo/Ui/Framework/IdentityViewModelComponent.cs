namespace Orvo.UI;

/// Over the signed-in user.
public class IdentityViewModelComponent : ViewModelComponent<IUserIdentity?>;
