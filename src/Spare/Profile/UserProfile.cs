namespace Orvo.Core.User;

/// <summary>The profile of a signed-in user, whose properties are stored by its delegate.</summary>
public sealed class UserProfile(IUserIdentity identity) : BasicObject, IUserProfile
{
    public Action<IUserProfile>? OnProfileDataChanged { get; set; }

    public IUserIdentity Identity => identity;

    public IUserProfilePropertyDelegate? PropertyDelegate { get; set; }
}

/// <summary>Creates profiles that share a delegate.</summary>
public sealed class UserProfileFactory(IUserProfilePropertyDelegate propertyDelegate) : BasicObject, IUserProfileFactory
{
    public IUserProfilePropertyDelegate PropertyDelegate { get; set; } = propertyDelegate;

    public IUserProfile CreateUserProfile(IUserIdentity identity) =>
        new UserProfile(identity) { PropertyDelegate = PropertyDelegate };
}
