namespace Backend;

/// What somebody signs in with. Its text form tells nothing, for credentials end up in logs.
public sealed class EmailCredential(string email, string password)
{
    internal string Email => email;
    internal string Password => password;

    public override string ToString() => "Credential";
}
