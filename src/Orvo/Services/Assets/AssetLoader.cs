namespace Orvo.AssetManagement;

public sealed class AssetLoadingException(string? message = null, Exception? cause = null) : Exception(message, cause);

/// <summary>Which assets several keys and labels name together.</summary>
public enum MergeMode
{
    /// <summary>Those of the first that names any.</summary>
    First,
    Union,
    Intersection,
}

/// <summary>Keeps assets that did not come with the application.</summary>
public interface IRemoteAssetManager
{
    event Action? SetupFinished;

    string Identifier { get; }

    bool IsReady { get; set; }
}

/// <summary>Assets that features register under keys and labels, loaded when somebody asks. Where a request is
/// cancelled its promise stays pending, and the cancel action is told.</summary>
public static class AssetLoader
{
    private static Engine.Assets Assets => Stage.Running.Assets;

    public static Promise<T> Load<T>(string key, CancellationToken token = default, Action? cancelAction = null)
        where T : class =>
        IsKnown(key)
            ? LoadMultiple<T>(key, token, cancelAction).Then(
                static found => found.FirstOrDefault() ?? throw new AssetLoadingException())
            : Promise<T>.Rejected(new AssetLoadingException($"key: {key}"));

    /// <summary>All assets that have this key or label.</summary>
    public static Promise<IReadOnlyList<T>> LoadMultiple<T>(
        string key, CancellationToken token = default, Action? cancelAction = null) where T : class =>
        LoadMultiple<T>([key], MergeMode.Union, token, cancelAction);

    public static Promise<IReadOnlyList<T>> LoadMultiple<T>(
        IReadOnlyList<string> keys, MergeMode mergeMode = MergeMode.Union, CancellationToken token = default,
        Action? cancelAction = null) where T : class =>
        LoadMultiple<T>(keys, out _, mergeMode, token, cancelAction);

    /// <summary>The assets stay in memory until the handle is released.</summary>
    public static Promise<IReadOnlyList<T>> LoadMultiple<T>(
        IReadOnlyList<string> keys, out AssetHandle<T> handle, MergeMode mergeMode = MergeMode.Union,
        CancellationToken token = default, Action? cancelAction = null) where T : class
    {
        handle = Assets.Load<T>(Merge(keys, mergeMode));
        return AsyncOperationCompleted(handle.Ready, token, cancelAction);
    }

    /// <summary>A new object from the template with this key; without a parent it lies at the top of the
    /// scene.</summary>
    public static Promise<SceneObject> Instantiate(
        string key, SceneObject? parent = null, CancellationToken token = default, Action? cancelAction = null) =>
        Load<Template<object>>(key, token, cancelAction).Then(template =>
        {
            var made = template();
            if (parent is null)
                Stage.Running.Scenes.Active.Add(made);
            else
                parent.Add(made);
            return made;
        });

    /// <summary>Templates hold nothing that an instance would have to give back.</summary>
    public static void Destroy(SceneObject instance) => instance.Destroy();

    public static Promise<bool> Exists(string key) => Promise<bool>.Resolved(IsKnown(key));

    /// <summary>The keys of all assets that have this key or label.</summary>
    public static Promise<IReadOnlyList<string>> GetResourceLocations(
        string key, CancellationToken token = default, Action? cancelAction = null) =>
        AsyncOperationCompleted(Promise<IReadOnlyList<string>>.Resolved(Assets.Locate(key)), token, cancelAction);

    /// <summary>In bytes: none, for every asset comes with the application.</summary>
    public static Promise<long> GetDownloadSize(
        string key, CancellationToken token = default, Action? cancelAction = null) =>
        AsyncOperationCompleted(
            IsKnown(key) ? Promise<long>.Resolved(0) : Promise<long>.Rejected(new KeyNotFoundException(key)), token,
            cancelAction);

    public static Promise<bool> IsCached(string key) => GetDownloadSize(key).Then(static size => size == 0);

    /// <param name="onProgressChanged">Hears of nothing, for every asset is there already.</param>
    public static Promise<object> Download(
        string key, Action<float>? onProgressChanged = null, CancellationToken token = default,
        Action? cancelAction = null) => Load<object>(key, token, cancelAction);

    /// <summary>Where everything lies that was downloaded.</summary>
    public static IReadOnlyList<string> GetCachePaths() => [Stage.Running.Host.Folders.Cache];

    public static void StartRemoteAssetStorage(IRemoteAssetManager remoteAssetManager) =>
        remoteAssetManager.IsReady = true;

    private static bool IsKnown(string key) => Assets.Locate(key).Count > 0;

    private static IReadOnlyList<string> Merge(IReadOnlyList<string> keys, MergeMode mode) => mode switch
    {
        MergeMode.First =>
            keys.Select(static key => Assets.Locate(key)).FirstOrDefault(static found => found.Count > 0) ?? [],
        MergeMode.Intersection =>
            [.. keys.Select(static IEnumerable<string> (key) => Assets.Locate(key)).Aggregate(Enumerable.Intersect)],
        _ => keys,
    };

    private static Promise<T> AsyncOperationCompleted<T>(
        Promise<T> operation, CancellationToken token, Action? cancelAction)
    {
        Promise<T> promise = new();
        operation.WhenSettled(() =>
        {
            if (token.IsCancellationRequested)
                cancelAction?.Invoke();
            else if (operation.Error is { } error)
                promise.Reject(new AssetLoadingException(cause: error));
            else
                promise.Resolve(operation.Value);
        });
        return promise;
    }
}
