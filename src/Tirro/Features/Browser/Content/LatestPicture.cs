using Orvo.Remoting.Storage;

namespace Tirro.Browser;

/// Loads pictures into one place, which is empty meanwhile. A slow one never takes the place of a later one.
internal sealed class LatestPicture(Image image)
{
    private int _request;

    public void Clear()
    {
        _request++;
        (image.Sprite, image.Enabled) = (null, true);
    }

    public void Load(IAssetProvider assets, string path) => Show(assets, path).LogErrors();

    private async Task Show(IAssetProvider assets, string path)
    {
        var request = ++_request;
        (image.Sprite, image.Enabled) = (null, false);
        var picture = await assets.Sprite(path);
        if (request == _request && image.Exists)
            (image.Sprite, image.Enabled) = (picture, true);
    }
}
