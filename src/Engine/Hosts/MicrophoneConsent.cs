namespace Engine;

/// <summary>Whether the user lets the application listen. Desktops don't ask for that, so the application does, and
/// keeps the answer. Devices open only with consent, and close as soon as it is withdrawn.</summary>
public sealed class MicrophoneConsent(Preferences preferences)
{
    private const string Key = "microphone-consent";

    public event Action<bool>? Changed;

    public bool IsGiven
    {
        get => preferences.GetInt(Key) > 0;
        set
        {
            var before = IsGiven;
            preferences.Set(Key, value ? 1 : 0);
            if (value != before)
                Changed?.Invoke(value);
        }
    }
}
