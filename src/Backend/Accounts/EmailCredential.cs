namespace Backend;

/// <summary>What somebody signs in with. Its text form tells nothing, for credentials end up in logs.</summary>
public sealed class EmailCredential(string email, string password)
{
    internal string Email => email;
    internal string Password => password;

    internal object ToData() => CallData.Of(("email", email), ("password", password));

    public override string ToString() => "Credential";
}
