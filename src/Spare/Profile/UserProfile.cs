namespace Orvo.Core.User;

public sealed class UserProfile(IUserIdentity identity) : BasicObject, IUserProfile
{
    public Action<IUserProfile>? OnProfileDataChanged { get; set; }

    public IUserIdentity Identity => identity;

    public IUserProfilePropertyDelegate? PropertyDelegate { get; set; }
}

public sealed class UserProfileFactory(IUserProfilePropertyDelegate propertyDelegate) : BasicObject, IUserProfileFactory
{
    public IUserProfilePropertyDelegate PropertyDelegate { get; set; } = propertyDelegate;

    public IUserProfile CreateUserProfile(IUserIdentity identity) =>
        new UserProfile(identity) { PropertyDelegate = PropertyDelegate };
}
