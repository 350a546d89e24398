using Backend;

namespace Ostra.Cloud.Firebase;

/// <summary>Something that opens an account, such as an email address with a password.</summary>
public interface ILoginCredentials
{
    /// <summary>Returns the form that our cloud checks. Throws if it doesn't accept this kind.</summary>
    EmailCredential GetFirebaseLoginCredential();
}

/// <summary>An email address with a password, which is what our cloud checks.</summary>
public interface IUsernamePasswordCredentials : ILoginCredentials
{
    string Username { get; }

    string Password { get; }
}

/// <summary>The tokens of a Google account, which our cloud refuses.</summary>
public interface IGoogleCredentials : ILoginCredentials
{
    string? IdToken { get; }

    string? AccessToken { get; }
}

/// <summary>The tokens of an Apple account, which our cloud refuses.</summary>
public interface IAppleCredentials : ILoginCredentials
{
    string? Token { get; }

    string? Nonce { get; }
}

/// <summary>Requests a new account without an email address and a password.</summary>
public interface IAnonymousSignupCredentials : ILoginCredentials;

/// <summary>Thrown when a learner signs up with credentials that already belong to an account.</summary>
public sealed class CredentialsInUseException(ILoginCredentials? newCredential) : Exception
{
    /// <summary>Credentials that may open that account, or null.</summary>
    public ILoginCredentials? NewCredential => newCredential;
}

/// <summary>Creates, opens and changes accounts. Promises settle on the main thread.</summary>
public interface IAuthenticationService
{
    /// <summary>Signs in to an account that belongs to this device, or to a new one if the id is null. Does nothing if
    /// it is the current account, unless that is forced.</summary>
    Promise<IUserIdentity?> Authenticate(string? uid, bool forceAuthenticateAgain);

    /// <summary>Adds credentials to the current account, which they open from then on.</summary>
    Promise<IUserIdentity?> LinkCredentials(ILoginCredentials creds);

    Promise<IUserIdentity?> SignUp(ILoginCredentials credentials);

    Promise<IUserIdentity?> SignIn(ILoginCredentials credentials);

    Promise<IUserIdentity?> SignInWithToken(string token);

    /// <summary>Checks the credentials of the learner who is signed in, before something important is
    /// changed.</summary>
    Promise<IUserIdentity?> ReAuthenticate(ILoginCredentials credentials);

    /// <summary>Signs out, and in to an anonymous account if that is wanted.</summary>
    Promise<IUserIdentity?> SignOut(bool switchToAnonymous);

    Promise<IUserIdentity?> UpdateEmail(string email);

    Promise DeleteAccount();

    Promise SendPasswordResetEmail(string email);

    /// <summary>Changes the password of a learner who knows the current one.</summary>
    Promise ChangePassword(IUsernamePasswordCredentials currentCredentials, string password);

    /// <summary>Sets a new password with the code from a reset mail.</summary>
    Promise ResetPassword(string code, string password);
}
