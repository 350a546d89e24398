using Backend;
using Modules.Init;
using Orvo.Core.Extensions.Promise;

namespace Ostra.Cloud.Firebase;

/// <summary>Provides the tokens with which a device opens its accounts.</summary>
public interface IFirebaseAuthTokenSource
{
    /// <summary>Requests a token for an account, or for a new one if the id is null.</summary>
    Promise<string> GenerateAuthToken(string? uid);
}

/// <summary>Requests tokens that sign in to an account. The device proves with its secret that the account is its
/// own.</summary>
public sealed class FirebaseAuthTokenSource(global::Backend.Cloud cloud, AuthenticatedDevice device)
    : IFirebaseAuthTokenSource
{
    public Promise<string> GenerateAuthToken(string? uid) => RequestToken(uid).PromiseOnMainThread();

    private async Task<string> RequestToken(string? uid)
    {
        try
        {
            var answer = await cloud.Functions.CallAsync(
                "authentication_getToken",
                // The server ignores "push".
                [new("uid", uid), new("push", true), new("secret", cloud.Accounts.SecretForServer(device.Secret))]);
            return (string)answer["token"];
        }
        catch (CloudException error)
        {
            Log.Failure(
                error, "FirebaseCloudFunctions.GenerateAuthToken: Failed with message = " +
                $"Error [{error.Code}]: {error.Message}");
            throw;
        }
    }
}
