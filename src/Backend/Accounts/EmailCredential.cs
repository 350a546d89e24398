namespace Backend;

/// <summary>What somebody signs in with. Its text form tells nothing, for credentials end up in logs.</summary>
public sealed class EmailCredential(string email, string password)
{
    internal string Email => email;
    internal string Password => password;

    /// <summary>As every keyboard writes it.</summary>
    internal EmailCredential Composed => new(email, Compose(password));

    internal object ToData() => CallData.Of(("email", email), ("password", password));

    /// <summary>Keyboards differ in whether "é" is one sign or two, and people sign in at more than one.</summary>
    internal static string Compose(string password) => password.Normalize();

    public override string ToString() => "Credential";
}
