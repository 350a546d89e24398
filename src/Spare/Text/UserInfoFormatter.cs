/*
 * Splits each model update into separate events, so that listeners can each show one detail.
 * Without a user, each event is still raised, with null, which lets listeners drop old values.
 */
namespace Orvo.UI;

/// <summary>Raises events with the details of the signed-in user, or null for unknown ones.</summary>
public sealed class UserInfoFormatter : IdentityViewModelComponent
{
    public EngineEventWithString OnDisplayNameChanged { get; } = new();

    public EngineEventWithString OnEmailChanged { get; } = new();

    public EngineEventWithString OnUidChanged { get; } = new();

    /// <summary>Raised with the common user id.</summary>
    public EngineEventWithString OnCuidChanged { get; } = new();

    public EngineEventWithString OnDisplayNameOrEmail { get; } = new();

    protected override void ModelDidUpdate(IUserIdentity? newValue)
    {
        var name = EmptyToNull(newValue?.DisplayName);
        var email = EmptyToNull(newValue?.Email);
        OnDisplayNameChanged.Raise(name);
        OnEmailChanged.Raise(email);
        OnUidChanged.Raise(EmptyToNull(newValue?.Uid));
        OnCuidChanged.Raise(EmptyToNull(newValue?.CommonUserId));
        // Works because empty names are already null here: with the name "" the email is raised,
        // and null only if both are missing.
        OnDisplayNameOrEmail.Raise(name ?? email);
        base.ModelDidUpdate(newValue);
    }

    private static string? EmptyToNull(string? text) => string.IsNullOrEmpty(text) ? null : text;
}
