namespace Orvo.AssetManagement;

/// <summary>What the application brings along. Whether it has something, only loading tells.</summary>
public sealed class LocalAssetProvider<T> : IAssetProvider<T> where T : class
{
    public Promise<T> Get(object key) => AssetLoader.Load<T>((string)key);

    public bool Contains(object key) => false;
}
