namespace Tamsil.PlayerPrefs;

using Orvo.Core;

/// <summary>A text in the device's preferences. Changes take effect at once, without the update batch.</summary>
public sealed class PlayerPrefsMutableObservable(string prefsKey) : IMutableObservable<string>
{
    public string Value => Stage.Running.Preferences.GetText(prefsKey);

    public Action<string>? OnValueChanged { get; set; }

    public void Swap(Func<string, string> updateFunction)
    {
        var before = Value;
        var after = updateFunction(before);
        if (after == before)
            return;
        Stage.Running.Preferences.Set(prefsKey, after);
        OnValueChanged.InvokeAll(after);
    }

    public void Swap(Func<string, string> updateFunction, Action? completion)
    {
        Swap(updateFunction);
        completion?.Invoke();
    }
}
