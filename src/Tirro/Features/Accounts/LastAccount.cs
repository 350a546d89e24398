namespace Tirro.Accounts;

/// <summary>The account with an email address that was signed in last on this device.</summary>
/// <param name="Email">"" after a log-out.</param>
/// <param name="Cloud">The URL of the server that has the account, or <see cref="ThisComputer"/>.</param>
/// <param name="IsSignedIn">Whether the learner neither has logged out nor knows that their session has ended.</param>
[GenerateJson]
internal sealed partial record LastAccount(
    string Uid = "", string Email = "", string Cloud = "", bool IsSignedIn = false)
{
    /// <summary>Stands for accounts that are stored on this computer.</summary>
    public const string ThisComputer = "file";

    private const string Key = "Tirro.Accounts.LastAccount";

    public static LastAccount Read(Preferences preferences) =>
        preferences.Has(Key) ? new(JsonNode.Parse(preferences.GetText(Key))) : new();

    public void Save(Preferences preferences) => preferences.Set(Key, ToJson().ToJson());
}
