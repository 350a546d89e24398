namespace Backend;

/// <summary>Links that open the application, and the pages that only the cloud knows.</summary>
public static class CloudLinks
{
    /// <summary>Links begin with it where the system knows the application by a scheme.</summary>
    public const string Scheme = "tirro://";

    /// <summary>Opening it tells the cloud that an address is somebody's own.</summary>
    public const string Confirm = "account/confirm?code=";

    /// <summary>Leads to a page that asks for a new password and hands it over with the code.</summary>
    public const string ResetPassword = "account/resetPassword?code=";

    /// <summary>Where a confirmed address is shown.</summary>
    public const string Account = "account/details";

    /// <summary>The same after the link of a mail has done its work.</summary>
    public const string Confirmed = Account + "?confirmed=true";

    /// <summary>The same after a link that no longer works.</summary>
    public const string Expired = Account + "?expired=true";

    /// <summary>Stands before the escaped route in a shared link.</summary>
    public const string Shared = "to/";
}
