namespace Orvo.Core.Persistence;

/// <summary>Stores texts in the device's preferences. It also has the events of a cloud store that would synchronise
/// them between devices.</summary>
public class BasicCloudPersistence : BasicObject
{
    private readonly Dictionary<string, Action<string>> _onValueChanged = [];
    private Action? _onInitialization;
    private Action? _onQuotaViolation;

    public static event Action? OnInitializationChange
    {
        add => Instance._onInitialization += value;
        remove => Instance._onInitialization -= value;
    }

    public static event Action? OnQuotaViolationChange
    {
        add => Instance._onQuotaViolation += value;
        remove => Instance._onQuotaViolation -= value;
    }

    public static BasicCloudPersistence Instance => Stage.GetState<BasicCloudPersistence>();

    public static string TranslateKey(string key) => "orvo.core.persistence.basic_cloud_persistence." + key;

    public static string GetValue(string key) => Stage.Running.Preferences.GetText(TranslateKey(key));

    public static void SetValue(string key, string text) => Stage.Running.Preferences.Set(TranslateKey(key), text);

    public static void SetActionForKey(string key, Action<string> action) => Instance._onValueChanged[key] = action;

    public static void RemoveActionForKey(string key) => Instance._onValueChanged.Remove(key);

    /// <summary>Passes on a text that has changed in the store.</summary>
    public static void Report(string key, string text) => Instance._onValueChanged.GetValueOrDefault(key)?.Invoke(text);

    public static void ReportInitialization() => Instance._onInitialization?.Invoke();

    public static void ReportQuotaViolation() => Instance._onQuotaViolation?.Invoke();
}

/// <summary>A record that is stored as JSON. It is read once, and then only written.</summary>
public sealed class CloudPersistentValue<T> : BasicCloudPersistence, IObservablePersistentValue<T>, IDisposable
{
    private T _value = default!;

    public CloudPersistentValue(string key)
    {
        Key = key;
        SetActionForKey(key, OnChange);
        OnInitializationChange += Initialize;
        OnQuotaViolationChange += Initialize;
        Initialize();
    }

    public string Key { get; }

    public bool Exists { get; set; }

    public Action<T>? OnValueChanged { get; set; }

    public T Value
    {
        get => _value;
        set
        {
            _value = value;
            var json = JsonRecord.ToJson(value).ToJson();
            SetValue(Key, json);
            Exists = json.Length > 0;
        }
    }

    T IObservable<T>.Value => Value;

    public void Initialize()
    {
        var json = GetValue(Key);
        Exists = json.Length > 0;
        if (Exists)
            _value = Decode(json);
    }

    public void OnChange(string json)
    {
        var decoded = Decode(json);
        // Handlers decide themselves whether to set the new value.
        if (OnValueChanged is not null)
        {
            OnValueChanged(decoded);
            return;
        }

        _value = decoded;
        Exists = json.Length > 0;
    }

    public void Dispose()
    {
        RemoveActionForKey(Key);
        OnInitializationChange -= Initialize;
        OnQuotaViolationChange -= Initialize;
    }

    private static T Decode(string json) => JsonRecord.FromJson<T>(JsonNode.Parse(json))!;
}
