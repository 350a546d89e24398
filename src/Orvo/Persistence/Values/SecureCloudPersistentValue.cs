namespace Orvo.Core.Persistence;

/// <summary>A record as hidden JSON.</summary>
public class SecureCloudPersistentValue<T>(string key) : BasicObject, IPersistentValue<T>
{
    private readonly SecureApplicationPersistentValue<string?> _rep =
        new("orvo.core.persistence.secure_cloud_persistent_value." + key);

    private T _value = default!;

    public string Key => key;

    public bool Exists => _rep.Exists;

    public T Value
    {
        get
        {
            if (_rep.Value is { } json)
                _value = JsonRecord.FromJson<T>(JsonNode.Parse(json))!;
            return _value;
        }
        set
        {
            _value = value;
            _rep.Value = JsonRecord.ToJson(value).ToJson();
        }
    }

    public void Remove() => _rep.Remove();
}
