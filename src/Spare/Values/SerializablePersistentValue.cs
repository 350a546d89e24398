/*
 * Keeps no copy of the record but parses the text under Key at each read, so changes to a record
 * that was read are lost unless it is assigned to Value again.
 */
namespace Orvo.Core.Persistence;

/// <summary>A record that is stored as JSON in the preferences, and read from there at each access.</summary>
public class SerializablePersistentValue<T> : IObservablePersistentValue<T>
{
    public SerializablePersistentValue(string key) => Key = key;

    public SerializablePersistentValue(string key, T defaultValue) : this(key)
    {
        Contract.Precondition(defaultValue is not null, "A default is needed.");
        // A value stored earlier wins over the default.
        if (!Exists)
            Value = defaultValue;
    }

    public string Key { get; set; }

    public Action<T>? OnValueChanged { get; set; }

    public bool Exists => Preferences.Has(Key);

    public T Value
    {
        get => Exists ? JsonRecord.FromJson<T>(JsonNode.Parse(Preferences.GetText(Key)))! : default!;
        set
        {
            var json = JsonRecord.ToJson(value).ToJson();
            // Equal JSON counts as unchanged, so nothing is written and the handler isn't called.
            if (Exists && Preferences.GetText(Key) == json)
                return;
            Preferences.Set(Key, json);
            OnValueChanged?.Invoke(value);
        }
    }

    T IObservable<T>.Value => Value;

    private static Preferences Preferences => Stage.Running.Preferences;
}
