namespace Backend;

/// Links that open the application, and the pages that only the cloud knows.
public static class CloudLinks
{
    /// Links begin with it where the system knows the application by a scheme.
    public const string Scheme = "tirro://";

    /// Opening it tells the cloud that an address is somebody's own.
    public const string Confirm = "account/confirm?code=";

    /// Leads to a page that asks for a new password and hands it over with the code.
    public const string ResetPassword = "account/resetPassword?code=";

    /// Where a confirmed address is shown.
    public const string Account = "account/details";

    /// The same after a link that no longer works.
    public const string Expired = Account + "?expired=true";

    /// Stands before the escaped route in a shared link.
    public const string Shared = "to/";
}
