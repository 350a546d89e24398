namespace Orvo.AssetManagement;

/// Assets that features register under keys and labels, loaded when somebody asks. Where a request is cancelled its
/// promise stays pending, and the cancel action is told.
public static class AssetLoader
{
    private static Engine.Assets Assets => Stage.Running.Assets;

    public static Promise<T> Load<T>(string key, CancellationToken token = default, Action? cancelAction = null)
        where T : class =>
        Exists(key)
            ? LoadMultiple<T>([key], token, cancelAction).Then(
                static found => found.FirstOrDefault() ?? throw new AssetLoadingException())
            : Promise<T>.Rejected(new AssetLoadingException($"key: {key}"));

    /// All assets that have one of these keys or labels.
    public static Promise<IReadOnlyList<T>> LoadMultiple<T>(
        IReadOnlyList<string> keys, CancellationToken token = default, Action? cancelAction = null) where T : class =>
        LoadMultiple<T>(keys, out _, token, cancelAction);

    /// The assets stay in memory until the handle is released.
    public static Promise<IReadOnlyList<T>> LoadMultiple<T>(
        IReadOnlyList<string> keys, out AssetHandle<T> handle, CancellationToken token = default,
        Action? cancelAction = null) where T : class
    {
        handle = Assets.Load<T>(keys);
        return Settle(handle.Ready, token, cancelAction);
    }

    /// A new object from the template with this key; without a parent it lies at the top of the scene.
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

    public static bool Exists(string key) => Assets.Locate(key).Count > 0;

    private static Promise<T> Settle<T>(Promise<T> operation, CancellationToken token, Action? cancelAction)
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
