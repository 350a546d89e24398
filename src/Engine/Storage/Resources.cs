namespace Engine;

/// <summary>Provides packaged resources by name: objects that features register, and the files of the content folder.
/// Missing ones are null, and callers check the type.</summary>
public sealed class Resources(string contentFolder)
{
    private readonly Dictionary<string, object> _objects = [];

    public void Add(string name, object asset) => _objects.Add(name, asset);

    public object? Find(string name) => _objects.GetValueOrDefault(name);

    public string? FindText(string path) => FindPath(path) is { } file ? File.ReadAllText(file) : null;

    public byte[]? FindBytes(string path) => FindPath(path) is { } file ? File.ReadAllBytes(file) : null;

    public Stream? FindStream(string path) => FindPath(path) is { } file ? File.OpenRead(file) : null;

    private string? FindPath(string path)
    {
        var file = SafePath.GetPathBelow(contentFolder, path);
        return File.Exists(file) ? file : null;
    }
}
