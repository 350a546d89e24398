namespace Backend;

/// <summary>An email address and a password. ToString hides both, since it may end up in a log.</summary>
public sealed class EmailCredential(string email, string password)
{
    internal string Email => email;
    internal string Password => password;

    /// <summary>The same credential with a normalised password.</summary>
    internal EmailCredential Composed => new(email, Compose(password));

    internal object ToData() => CallData.Of(("email", email), ("password", password));

    /// <summary>Normalises a password, since keyboards differ in whether "é" is one character or two.</summary>
    internal static string Compose(string password) => password.Normalize();

    public override string ToString() => "Credential";
}
