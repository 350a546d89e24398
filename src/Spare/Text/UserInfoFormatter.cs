namespace Orvo.UI;

/// <summary>Tells a scene who is signed in, a piece at a time; none for what is not known.</summary>
public sealed class UserInfoFormatter : IdentityViewModelComponent
{
    public EngineEventWithString OnDisplayNameChanged { get; } = new();

    public EngineEventWithString OnEmailChanged { get; } = new();

    public EngineEventWithString OnUidChanged { get; } = new();

    public EngineEventWithString OnCuidChanged { get; } = new();

    public EngineEventWithString OnDisplayNameOrEmail { get; } = new();

    protected override void ModelDidUpdate(IUserIdentity? newValue)
    {
        var (name, email) = (EmptyToNull(newValue?.DisplayName), EmptyToNull(newValue?.Email));
        OnDisplayNameChanged.Raise(name);
        OnEmailChanged.Raise(email);
        OnUidChanged.Raise(EmptyToNull(newValue?.Uid));
        OnCuidChanged.Raise(EmptyToNull(newValue?.CommonUserId));
        OnDisplayNameOrEmail.Raise(name ?? email);
        base.ModelDidUpdate(newValue);
    }

    private static string? EmptyToNull(string? text) => string.IsNullOrEmpty(text) ? null : text;
}
