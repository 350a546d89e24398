using Backend;

namespace Tirro.Accounts;

/// <summary>Translates errors of the cloud into messages for the learner.</summary>
public sealed class ErrorMessageWrapper : Component
{
    private const int NoCode = -1;

    /// <summary>What the database and the system say when the disk is full.</summary>
    private static readonly string[] DiskFullErrors =
        ["database or disk is full", "No space left on device", "not enough space on the disk"];

    /// <summary>Messages by a part of the error's text. The first match is used.</summary>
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

    /// <summary>The message for an error's text, or the text itself if it is unknown.</summary>
    public string GetWrappedCopy(string text) => DiskFullErrors.Any(text.Contains)
        ? "The disk is full. Please make room, and try again."
        : ErrorTexts.FirstOrDefault(known => text.Contains(known.Error, StringComparison.Ordinal)).Message ?? text;

    public string GetWrappedCopy(CloudException error) => GetWrappedCopy(error.Message);

    /// <summary>The message and code of the first cloud error in an exception. Without one, the code is -1, and the
    /// message has the texts of all errors.</summary>
    public (string Message, int Code) Describe(Exception exception)
    {
        IReadOnlyList<Exception> errors =
            exception is AggregateException several ? several.Flatten().InnerExceptions : [exception];
        return errors.OfType<CloudException>().FirstOrDefault() is { } fromCloud
            ? (GetWrappedCopy(fromCloud), (int)fromCloud.Code)
            : (GetWrappedCopy(string.Join("; ", errors.Select(static error => error.Message))), NoCode);
    }
}
