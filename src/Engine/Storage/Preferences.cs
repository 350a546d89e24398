namespace Engine;

/// <summary>The settings of this installation: small values with a key. A missing value reads as 0 or "". Can be used
/// from any thread. Changes are saved a moment later, or at once when the application pauses or ends. They are saved to
/// two files, in case one is damaged.</summary>
public sealed class Preferences
{
    private const string FileName = "preferences.json";
    private const string CopyName = FileName + ".copy";
    private const double FirstSaveDelaySeconds = 0.1;
    private const double MaxRetrySeconds = 60;

    private readonly Lock _lock = new();
    private readonly Lock _writeLock = new();
    private readonly string _folder;
    private readonly Dictionary<string, JsonNode> _values = [];
    private bool _isChanged;
    private double? _saveAt;
    private double _saveDelaySeconds = FirstSaveDelaySeconds;

    /// <summary>The pauses between attempts to save; null unless the last attempt has failed.</summary>
    private Backoff? _backoff;

    public Preferences(string folder)
    {
        _folder = folder;
        if (!Load(FileName))
            // The next change writes both again.
            Load(CopyName);
    }

    public bool Has(string key)
    {
        lock (_lock)
            return _values.ContainsKey(key);
    }

    public int GetInt(string key) => Get(key).AsInt;

    public float GetFloat(string key) => Get(key).AsFloat;

    public string GetText(string key) => Get(key).AsText;

    public void Set(string key, int value) => Store(key, value);

    public void Set(string key, float value) => Store(key, value);

    public void Set(string key, string value) => Store(key, value);

    public void Delete(string key)
    {
        lock (_lock)
            _isChanged |= _values.Remove(key);
    }

    /// <summary>Deletes all values but those with these keys.</summary>
    public void DeleteAll(params IReadOnlyCollection<string> keptKeys)
    {
        lock (_lock)
        {
            foreach (var key in _values.Keys.Except(keptKeys).ToList())
                _isChanged |= _values.Remove(key);
        }
    }

    /// <summary>Saves changes before it returns.</summary>
    public void Flush()
    {
        lock (_writeLock)
        {
            string text;
            lock (_lock)
            {
                if (!_isChanged)
                    return;
                _isChanged = false;
                var all = JsonNode.Object();
                foreach (var (key, value) in _values)
                    all[key] = value;
                text = all.ToJson();
            }

            try
            {
                DeviceFile.Write(_folder, FileName, text);
                DeviceFile.Write(_folder, CopyName, text);
                _backoff = null;
                _saveDelaySeconds = FirstSaveDelaySeconds;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                if (_backoff is null)
                    LogOutput.Write(LogLevel.Warning, $"[Preferences] Not saved yet: {error.Message}");
                _backoff ??= new(1, MaxRetrySeconds);
                _saveDelaySeconds = _backoff.NextPause().TotalSeconds;
                lock (_lock)
                    _isChanged = true;
            }
        }
    }

    /// <summary>Called once a frame. Saves changes on another thread, a moment after the first of them.</summary>
    internal void SaveWhenDue(double now)
    {
        lock (_lock)
        {
            if (!_isChanged)
            {
                _saveAt = null;
                return;
            }

            _saveAt ??= now + _saveDelaySeconds;
            if (now < _saveAt)
                return;
            _saveAt = null;
        }

        Task.Run(Flush).LogErrors();
    }

    private JsonNode Get(string key)
    {
        lock (_lock)
            return _values.GetValueOrDefault(key, JsonNode.Missing);
    }

    private void Store(string key, JsonNode value)
    {
        lock (_lock)
        {
            if (_values.TryGetValue(key, out var before) && before.Kind == value.Kind && before.AsText == value.AsText)
                return;
            _values[key] = value;
            _isChanged = true;
        }
    }

    private bool Load(string name)
    {
        if (DeviceFile.Read(_folder, name) is not { } text)
            return false;
        try
        {
            foreach (var (key, value) in JsonNode.Parse(text).Members)
                _values[key] = value;
            return true;
        }
        catch (FormatException error)
        {
            // Nothing is saved over what can't be read.
            var unreadableCopy = $"{name}-{DateTime.UtcNow:yyyyMMdd-HHmmss}.unreadable";
            FileRetry.Move(Path.Combine(_folder, name), Path.Combine(_folder, unreadableCopy), overwrite: true);
            LogOutput.WriteException(error, $"Preferences, kept as {unreadableCopy}");
            return false;
        }
    }
}
