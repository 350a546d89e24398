namespace Backend;

/// <summary>The forms of links that open the application.</summary>
public static class CloudLinks
{
    /// <summary>The scheme for which the application is registered in the system.</summary>
    public const string Scheme = "tirro://";

    /// <summary>Confirms an email address with the code that follows.</summary>
    public const string Confirm = "account/confirm?code=";

    /// <summary>Opens the page for a new password, with the code that follows.</summary>
    public const string ResetPassword = "account/resetPassword?code=";

    /// <summary>Opens the page of the account.</summary>
    public const string Account = "account/details";

    /// <summary>Opens the page of the account after an address was confirmed.</summary>
    public const string Confirmed = Account + "?confirmed=true";

    /// <summary>Opens the page of the account after a link that had expired.</summary>
    public const string Expired = Account + "?expired=true";

    /// <summary>Begins a shared link; the escaped route follows.</summary>
    public const string Shared = "to/";
}
