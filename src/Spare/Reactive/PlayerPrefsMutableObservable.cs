namespace Tamsil.PlayerPrefs;

/// <summary>A text in the device's preferences. Changes take effect at once, and not with the next frame as those of
/// the learner's model.</summary>
public sealed class PlayerPrefsMutableObservable(string prefsKey) : IMutableObservable<string>
{
    public string Value => Stage.Running.Preferences.GetText(prefsKey);

    public Action<string>? OnValueChanged { get; set; }

    public void Swap(Func<string, string> updateFunction)
    {
        var oldValue = Value;
        var newValue = updateFunction(oldValue);
        if (newValue == oldValue)
            return;
        Stage.Running.Preferences.Set(prefsKey, newValue);
        OnValueChanged.InvokeAll(newValue);
    }

    public void Swap(Func<string, string> updateFunction, Action? completion)
    {
        Swap(updateFunction);
        completion?.Invoke();
    }
}
