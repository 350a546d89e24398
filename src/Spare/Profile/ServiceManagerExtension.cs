using Orvo.Core.User;

namespace Modules.Init;

/// <summary>Lets services request the storage of profiles.</summary>
public static class ServiceManagerExtension
{
    extension(ServiceManager)
    {
        /// <summary>Requests the delegate that stores the properties of users below the app's own paths.</summary>
        public static Promise<UserProfileDelegate> InitUserProfileDelegate() =>
            ServiceManager.DependOn<IAppIdentityConfiguration>(typeof(UserProfileDelegate)).Then(identity =>
            {
                Contract.Assert(
                    !string.IsNullOrWhiteSpace(identity.AppStoragePath), "App storage path is not specified");
                Contract.Assert(
                    !string.IsNullOrWhiteSpace(identity.SharedStoragePath), "Shared storage path is not specified");
                return new UserProfileDelegate(identity.SharedStoragePath, identity.AppStoragePath);
            });
    }
}
