namespace Orvo.Core.Persistence;

/// <summary>A record that is stored as encrypted JSON in this device's preferences, not in the cloud.</summary>
public class SecureCloudPersistentValue<T>(string key) : BasicObject, IPersistentValue<T>
{
    private readonly SecureApplicationPersistentValue<string?> _stored =
        new("orvo.core.persistence.secure_cloud_persistent_value." + key);

    private T _value = default!;

    public string Key => key;

    public bool Exists => _stored.Exists;

    public T Value
    {
        get
        {
            if (_stored.Value is { } json)
                _value = JsonRecord.FromJson<T>(JsonNode.Parse(json))!;
            return _value;
        }
        set
        {
            _value = value;
            _stored.Value = JsonRecord.ToJson(value).ToJson();
        }
    }

    public void Remove() => _stored.Remove();
}
