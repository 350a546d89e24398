namespace Orvo.Core.Persistence;

/// <summary>A value that is stored in a file of its own.</summary>
public class FileSystemPersistentValue<T>(
    string key, Func<T>? defaultValueConstructor = null) : IObservablePersistentValue<T>
{
    private Observable<T>? _value;

    public string Key => key;

    public bool Exists => _value is not null || File.Exists(Path.Combine(Folder, FileName));

    /// <summary>The value as an observable that can't be changed.</summary>
    public IObservable<T> ValueObservable => LoadedValue;

    public Action<T>? OnValueChanged
    {
        get => LoadedValue.OnValueChanged;
        set => LoadedValue.OnValueChanged = value;
    }

    public T Value
    {
        get => LoadedValue.Value;
        set
        {
            if (EqualityComparer<T>.Default.Equals(LoadedValue.Value, value))
                return;
            Log.Message("Updating persistent value at " + FileName);
            LoadedValue.Value = value;
            Save(value);
        }
    }

    T IObservable<T>.Value => Value;

    private static string Folder => Stage.Running.Host.Folders.Data;

    private string FileName => key + ".bin";

    private Observable<T> LoadedValue => _value ??= new Observable<T>(Load());

    private T Load()
    {
        try
        {
            if (DeviceFile.Read(Folder, FileName) is { } text)
                return JsonRecord.FromJson<T>(JsonNode.Parse(text))!;
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Could not retrieve {FileName} as {typeof(T)}");
        }

        return defaultValueConstructor is null ? default! : defaultValueConstructor();
    }

    private void Save(T value)
    {
        try
        {
            DeviceFile.Write(Folder, FileName, JsonRecord.ToJson(value).ToJson());
        }
        catch (Exception error)
        {
            Log.Warning($"Could not serialize {value} to {FileName}: {error}");
        }
    }
}
