using Backend;

namespace Tirro.Shell;

/// <summary>Says in a few words what went wrong as one signed in.</summary>
public sealed class ErrorMessageWrapper : Component
{
    private const int NoCode = -1;

    /// <summary>The first that occurs in an error counts.</summary>
    private static readonly (string Error, string Message)[] ErrorTexts =
    [
        ("canceled the sign-in flow.", "Sign-in canceled."),
        ("Google OneTap Login", "Login canceled."),
        ("Login failed", "Login failed."),
        ("Canceled.", "Canceled."),
        ("There is no user record corresponding to this identifier. The user may have been deleted.",
            "No user found with this email."),
        ("The password is invalid or the user does not have a password.",
            "Oops, your email or password was incorrect."),
        ("Unknown error", "Oops, something went wrong. Please try again."),
        ("The email address is already in use by another account.", "An account with this email already exists."),
        ("The email address is badly formatted.", "Please check the email address and try again."),
        ("Email address is not valid.", "Please check the email address and try again."),
        ("Empty email address.", "Please type in an email address."),
        ("An email address must be provided.", "Please type in an email address."),
        ("access_denied", "Access denied."),
        ("The password you entered is incorrect!", "Oops, your email or password was incorrect."),
        ("The account you tried to log in to does not exist.", "No user found with this email."),
        ("[ERROR_PROVIDER_ALREADY_LINKED]", "Error – Credential is already linked to this provider."),
        ("Empty email or password are not allowed.", "Empty email or password."),
        ("A network error", "Network error. Please try again."),
        ("from this server", "There was a hiccup in the server. Please try again."),
        ("An internal error has occurred", "Oops, something went wrong. Please try again."),
    ];

    /// <summary>A text that nobody knows stays as it is.</summary>
    public string GetWrappedCopy(string text) =>
        ErrorTexts.FirstOrDefault(known => text.Contains(known.Error, StringComparison.Ordinal)).Message ?? text;

    public string GetWrappedCopy(CloudException error) => GetWrappedCopy(error.Message);

    /// <summary>Of several errors the first that comes from the cloud counts, and has a code. Otherwise it tells all of
    /// them.</summary>
    public (string Message, int Code) Describe(Exception exception)
    {
        IReadOnlyList<Exception> errors =
            exception is AggregateException several ? several.Flatten().InnerExceptions : [exception];
        return errors.OfType<CloudException>().FirstOrDefault() is { } fromCloud
            ? (GetWrappedCopy(fromCloud), (int)fromCloud.Code)
            : (GetWrappedCopy(string.Join("; ", errors.Select(static error => error.Message))), NoCode);
    }
}
