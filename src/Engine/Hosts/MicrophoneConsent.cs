namespace Engine;

/// <summary>Whether the person lets the application listen. A desktop has no question of its own, so the application
/// asks, and the answer is kept. Devices open only with consent, and close as soon as it is withdrawn.</summary>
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
