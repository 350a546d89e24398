namespace Engine;

/// <summary>Loads assets by their key or label when they are requested, and unloads them when no handle needs them any
/// more.</summary>
public sealed class Assets
{
    private readonly Dictionary<string, Entry> _entries = [];

    /// <summary>An asset with its key, and the handles that use it.</summary>
    internal sealed class Entry(string key, Type type, Func<object> load, IReadOnlyList<string> labels)
    {
        private Task<object>? _loading;
        private int _handleCount;

        public string Key => key;
        public Type Type => type;

        public bool Matches(string keyOrLabel) => key == keyOrLabel || labels.Contains(keyOrLabel);

        public Task<object> Acquire()
        {
            _handleCount++;
            if (_loading is not { IsFaulted: false })
                _loading = Task.Run(load);
            return _loading;
        }

        public void Release()
        {
            if (--_handleCount == 0)
                _loading = null;
        }
    }

    /// <summary>Registers an asset, which is loaded when it is first requested.</summary>
    /// <param name="load">Runs on a pool thread.</param>
    public void Add<T>(string key, Func<T> load, params IReadOnlyList<string> labels) where T : class =>
        _entries.Add(key, new(key, typeof(T), load, labels));

    /// <summary>Returns the keys of all assets that have one of these as their key or label.</summary>
    public IReadOnlyList<string> FindKeys(params IReadOnlyList<string> keysOrLabels) =>
        [.. FindEntries(keysOrLabels).Select(e => e.Key)];

    /// <summary>Loads all assets of this type that have one of these as their key or label.</summary>
    public AssetHandle<T> Load<T>(params IReadOnlyList<string> keysOrLabels) where T : class =>
        new([.. FindEntries(keysOrLabels).Where(e => e.Type.IsAssignableTo(typeof(T)))]);

    private IEnumerable<Entry> FindEntries(IReadOnlyList<string> keysOrLabels) =>
        _entries.Values.Where(e => keysOrLabels.Any(e.Matches));
}
