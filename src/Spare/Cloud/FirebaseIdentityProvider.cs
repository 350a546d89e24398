using Backend;
using Modules.Init;
using Orvo.Core.Extensions;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.Persistence;
using static Orvo.Core.UserIdentityConnector;

namespace Ostra.Cloud.Firebase;

/// <summary>Provides the stored user of this device to <see cref="UserIdentityConnector"/>. If none is stored any more,
/// asks the cloud for them.</summary>
public static class FirebaseIdentityProvider
{
    // Both identities have the same key, but in different stores.
    public const string PublicIdentityKey = AuthenticatedDevice.IdentityKey;
    public const string PrivateIdentityKey = AuthenticatedDevice.IdentityKey;

    private const int Version = 1;

    /// <summary>Returns the user who was signed in on this device, or null if there was none or they have signed out.
    /// The cloud refuses to answer for other devices.</summary>
    /// <param name="device">The token by which the cloud knows this device.</param>
    public static Promise<string?> UidForDevice(string device) => FindUid(device).PromiseOnMainThread();

    public static Promise<IPersistentValue<PublicUserIdentity?>> PublicIdentity() =>
        Promise<IPersistentValue<PublicUserIdentity?>>.Resolved(
            new CloudPersistentValue<PublicUserIdentity?>(PublicIdentityKey));

    /// <summary>Returns the encrypted record of the device's user. If it is empty, it is filled with the id from the
    /// cloud.</summary>
    /// <param name="connectivity">Resolves when there is a network, without which the cloud can't be asked.</param>
    public static Promise<IPersistentValue<PrivateUserIdentity?>> PrivateIdentity(Promise connectivity) =>
        FindIdentity(connectivity).PromiseOnMainThread();

    public static void ClearAnonymousIdentity() =>
        ServiceManager.Get<AuthenticatedDevice>().Then(static device => device.DeleteIdentity());

    private static async Task<IPersistentValue<PrivateUserIdentity?>> FindIdentity(Promise connectivity)
    {
        var device = await ServiceManager.Get<AuthenticatedDevice>();
        if (device.StoredIdentity?.uid is { Length: > 0 })
            return device;
        var cloud = await ServiceManager.Get<global::Backend.Cloud>();
        if (cloud.Accounts.CurrentUser is { } user)
        {
            Log.Message($"AppCore.PrivateIdentity: Found authenticated user: {user.Uid.HashMD5()}");
            device.SaveIdentity(user.Uid, Version);
            return device;
        }

        await connectivity;
        try
        {
            if (await UidForDevice(await cloud.Messaging.GetTokenAsync()) is { } uid)
                device.SaveIdentity(uid, Version);
        }
        catch (CloudException error)
        {
            Log.Error(error.ToString());
        }

        return device;
    }

    private static async Task<string?> FindUid(string device)
    {
        var name = FirebaseNotificationService.Shorten(device);
        Log.Message($"AppCore.UidForDevice: Fetch user for device {name}");
        var functions = (await ServiceManager.Get<global::Backend.Cloud>()).Functions;
        try
        {
            var answer = await functions.CallAsync("authentication_getUserIdForDevice", [new("did", device)]);
            var uid = answer.GetValueOrDefault("uid") as string;
            Log.Message(string.IsNullOrEmpty(uid)
                ? $"AppCore.UidForDevice: User not found for device: {name}"
                : $"AppCore.UidForDevice: Found user {uid.HashMD5()} for device {name}");
            return string.IsNullOrEmpty(uid) ? null : uid;
        }
        catch (CloudException error)
        {
            Log.Error($"AppCore.UidForDevice: Failed with message: Error [{error.Code}]: {error.Message}");
            throw;
        }
    }
}
