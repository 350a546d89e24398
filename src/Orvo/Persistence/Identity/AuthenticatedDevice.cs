using System.Security.Cryptography;
using Orvo.Core.Persistence;

namespace Modules.Init;

/// <summary>Stores the account that is signed in at every start, and the secret by which the cloud recognises this
/// device.</summary>
public sealed class AuthenticatedDevice()
    : SecureCloudPersistentValue<UserIdentityConnector.PrivateUserIdentity?>(IdentityKey)
{
    public const string IdentityKey = "orvo.remoting.user_identity_connector.user_identity";

    private string? _secret;

    /// <summary>The stored account. Null if there is none or it can't be read; then the learner has to sign in
    /// again.</summary>
    public UserIdentityConnector.PrivateUserIdentity? StoredIdentity
    {
        get
        {
            try
            {
                return Exists ? Value : null;
            }
            catch (Exception error) when (error is CryptographicException or FormatException)
            {
                Log.Warning("[Device] The stored identity can't be read: " + error.Message);
                return null;
            }
        }
    }

    /// <summary>The secret, which is created on first use and stored together with the account.</summary>
    public string Secret =>
        _secret ??= StoredIdentity?.password is { Length: > 0 } savedPassword ? savedPassword
            : RandomNumberGenerator.GetHexString(32);

    public static void Initialize() => ServiceManager.AddRecipe(static () => new AuthenticatedDevice());

    public void SaveIdentity(string uid, int version) => Value = new(uid, Secret, DateTime.UtcNow.Ticks, version);

    /// <summary>Deletes the stored account, so that it isn't signed in again.</summary>
    public void DeleteIdentity()
    {
        Remove();
        _secret = null;
    }
}
