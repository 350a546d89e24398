using Orvo.Core.Extensions;

namespace Orvo.UI.Visual;

using Orvo.Core;

/// <summary>Provides a copy of an image whose smaller levels are more and more blurred. Until it is ready, provides the
/// image itself.</summary>
public sealed class BackgroundImageBlurMapDecorator : IObservable<Sprite?>, IDisposable
{
    private readonly IObservable<Sprite?>? _source;
    private readonly int _numLevels;
    private readonly List<Texture> _createdTextures = [];

    /// <summary>The number of the latest image. Earlier ones that are still being blurred aren't published.</summary>
    private int _latestNumber;

    public BackgroundImageBlurMapDecorator(IObservable<Sprite?> source, int numLevels)
    {
        _source = source;
        _numLevels = numLevels;
        Value = source.Value;
        source.Subscribe(BlurAndPublish);
    }

    public BackgroundImageBlurMapDecorator(Sprite? sprite, int numLevels)
    {
        _numLevels = numLevels;
        Value = sprite;
        BlurAndPublish(sprite);
    }

    public Sprite? Value { get; private set; }

    public Action<Sprite?>? OnValueChanged { get; set; }

    /// <summary>Unsubscribes from the source, and destroys the copies, which mustn't be shown any more.</summary>
    public void Dispose()
    {
        // No image that is still being blurred has this number.
        _latestNumber = -1;
        _source.Unsubscribe(BlurAndPublish);
        foreach (var texture in _createdTextures)
            texture.Destroy();
    }

    private void BlurAndPublish(Sprite? sprite)
    {
        if (sprite is null)
            return;
        _latestNumber++;
        var width = (int)sprite.Part.Width;
        var height = (int)sprite.Part.Height;
        if (!sprite.Texture.IsReadable)
            Log.Warning($"[track] {sprite.Name} is not readable");
        // An image that can't be read, or is too small for all levels, is published unchanged.
        if (!sprite.Texture.IsReadable || Math.Min(width, height) >> (_numLevels - 1) == 0)
        {
            Publish(sprite);
            return;
        }

        Blur(GetPixels(sprite, width, height), width, height, sprite.Name).LogErrors();
    }

    private async Task Blur(Colour32[] pixels, int width, int height, string name)
    {
        var number = _latestNumber;
        var levels = await Task.Run(() => BlurPyramid.Build(pixels, width, _numLevels));
        // A newer image may have been ready earlier.
        if (number == _latestNumber)
            Publish(BuildSprite(levels, width, height, name));
    }

    private static Colour32[] GetPixels(Sprite sprite, int width, int height)
    {
        var all = sprite.Texture.GetPixels();
        if (all.Length == width * height)
            return all;
        var part = new Colour32[width * height];
        for (var y = 0; y < height; y++)
        {
            Array.Copy(
                all, ((int)sprite.Part.Y + y) * sprite.Texture.Width + (int)sprite.Part.X, part, y * width, width);
        }

        return part;
    }

    private Sprite BuildSprite(Colour32[][] levels, int width, int height, string name)
    {
        Texture texture = new(width, height, levels.Length);
        _createdTextures.Add(texture);
        for (var i = 0; i < levels.Length; i++)
            texture.SetPixels(levels[i], i);
        texture.Seal();
        return texture.ToSprite($"{name} (blurred)");
    }

    private void Publish(Sprite sprite)
    {
        Value = sprite;
        OnValueChanged?.Invoke(sprite);
    }
}
