namespace Orvo.AssetManagement;

public sealed class AssetLoadingException(string? message = null, Exception? cause = null) : Exception(message, cause);

/// <summary>How the assets of several keys and labels are combined.</summary>
public enum MergeMode
{
    /// <summary>Only the assets of the first key or label that has any.</summary>
    First,
    Union,
    Intersection,
}

/// <summary>Manages assets that are downloaded instead of being part of the app.</summary>
public interface IRemoteAssetManager
{
    event Action? SetupFinished;

    string Identifier { get; }

    bool IsReady { get; set; }
}

/// <summary>Loads assets that features have registered under keys and labels. If a request is cancelled, its promise
/// stays pending and the cancel action is called.</summary>
public static class AssetLoader
{
    private static Engine.Assets Assets => Stage.Running.Assets;

    public static Promise<T> Load<T>(string key, CancellationToken token = default, Action? cancelAction = null)
        where T : class =>
        IsKnown(key)
            ? LoadMultiple<T>(key, token, cancelAction).Then(
                static found => found.FirstOrDefault() ?? throw new AssetLoadingException())
            : Promise<T>.Rejected(new AssetLoadingException($"key: {key}"));

    /// <summary>Loads all assets with this key or label.</summary>
    public static Promise<IReadOnlyList<T>> LoadMultiple<T>(
        string key, CancellationToken token = default, Action? cancelAction = null) where T : class =>
        LoadMultiple<T>([key], MergeMode.Union, token, cancelAction);

    public static Promise<IReadOnlyList<T>> LoadMultiple<T>(
        IReadOnlyList<string> keys, MergeMode mergeMode = MergeMode.Union, CancellationToken token = default,
        Action? cancelAction = null) where T : class =>
        LoadMultiple<T>(keys, out _, mergeMode, token, cancelAction);

    /// <summary>Loads the assets, which stay in memory until the handle is released.</summary>
    public static Promise<IReadOnlyList<T>> LoadMultiple<T>(
        IReadOnlyList<string> keys, out AssetHandle<T> handle, MergeMode mergeMode = MergeMode.Union,
        CancellationToken token = default, Action? cancelAction = null) where T : class
    {
        handle = Assets.Load<T>(Merge(keys, mergeMode));
        return AsyncOperationCompleted(handle.Ready, token, cancelAction);
    }

    /// <summary>Creates an object from the template with this key. Without a parent it becomes a root of the
    /// scene.</summary>
    public static Promise<SceneObject> Instantiate(
        string key, SceneObject? parent = null, CancellationToken token = default, Action? cancelAction = null) =>
        Load<Template<object>>(key, token, cancelAction).Then(template =>
        {
            var copy = template();
            if (parent is null)
                Stage.Running.Scenes.Active.Add(copy);
            else
                parent.Add(copy);
            return copy;
        });

    /// <summary>Destroys an object that was created from a template.</summary>
    public static void Destroy(SceneObject instance) => instance.Destroy();

    public static Promise<bool> Exists(string key) => Promise<bool>.Resolved(IsKnown(key));

    /// <summary>Returns the keys of all assets with this key or label.</summary>
    public static Promise<IReadOnlyList<string>> GetResourceLocations(
        string key, CancellationToken token = default, Action? cancelAction = null) =>
        AsyncOperationCompleted(Promise<IReadOnlyList<string>>.Resolved(Assets.FindKeys(key)), token, cancelAction);

    /// <summary>Returns 0 bytes, because all assets are part of the app.</summary>
    public static Promise<long> GetDownloadSize(
        string key, CancellationToken token = default, Action? cancelAction = null) =>
        AsyncOperationCompleted(
            IsKnown(key) ? Promise<long>.Resolved(0) : Promise<long>.Rejected(new KeyNotFoundException(key)), token,
            cancelAction);

    public static Promise<bool> IsCached(string key) => GetDownloadSize(key).Then(static size => size == 0);

    /// <param name="onProgressChanged">Never called, because all assets are part of the app.</param>
    public static Promise<object> Download(
        string key, Action<float>? onProgressChanged = null, CancellationToken token = default,
        Action? cancelAction = null) => Load<object>(key, token, cancelAction);

    /// <summary>Returns the folders with downloaded files.</summary>
    public static IReadOnlyList<string> GetCachePaths() => [Stage.Running.Host.Folders.Cache];

    public static void StartRemoteAssetStorage(IRemoteAssetManager remoteAssetManager)
    {
        Log.Message($"[Assets] Remote assets are loaded by {remoteAssetManager.Identifier}");
        remoteAssetManager.IsReady = true;
    }

    private static bool IsKnown(string key) => Assets.FindKeys(key).Count > 0;

    private static IReadOnlyList<string> Merge(IReadOnlyList<string> keys, MergeMode mode) => mode switch
    {
        MergeMode.First =>
            keys.Select(static key => Assets.FindKeys(key)).FirstOrDefault(static found => found.Count > 0) ?? [],
        MergeMode.Intersection =>
            [.. keys.Select(static IEnumerable<string> (key) => Assets.FindKeys(key)).Aggregate(Enumerable.Intersect)],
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
