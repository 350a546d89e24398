namespace Orvo.AssetManagement;

/// <summary>Provides packaged assets. Whether one exists is only known after loading it.</summary>
public sealed class LocalAssetProvider<T> : IAssetProvider<T> where T : class
{
    public Promise<T> Get(object key) => AssetLoader.Load<T>((string)key);

    public bool Contains(object key) => false;
}
