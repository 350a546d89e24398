namespace Backend;

/// <summary>An email address and a password. ToString hides both, since it may end up in a log.</summary>
public sealed class EmailCredential(string email, string password)
{
    internal string Email => email;
    internal string Password => password;

    internal object ToData() => CallData.CreateMap(("email", email), ("password", NormalisePassword(password)));

    /// <summary>Normalises a password, since keyboards differ in whether "é" is one character or two.</summary>
    internal static string NormalisePassword(string password) => password.Normalize();

    public override string ToString() => "Credential";
}
