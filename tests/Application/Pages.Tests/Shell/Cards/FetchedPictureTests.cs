/*
 * Checks how FetchImage of a card renderer puts a promised picture into an image: hidden until it
 * arrives, then faded in from grey, or shown at once if it was already loaded. The tests resolve
 * the promises themselves and so choose the order of arrival.
 */
using Tirro.Shell;

namespace Pages.Tests;

/// <summary>Pictures of cards, which arrive at any time.</summary>
public sealed class FetchedPictureTests : StageTest
{
    private readonly TileImage _image = new();
    private readonly Card _card = new();

    public FetchedPictureTests() => Show(new SceneObject("Card") { _card, _image });

    [Fact]
    public void ASlowPictureNeverReplacesALaterOne()
    {
        var (slow, later) = (new Promise<Sprite>(), new Promise<Sprite>());
        _card.FetchImage(_image, slow);
        _card.FetchImage(_image, later);
        // Without a picture the image is switched off, so no empty area shows.
        Assert.False(_image.Enabled);
        var sprite = CreatePicture();
        later.Resolve(sprite);
        // The earlier request is answered last. Its picture must be ignored, since the image was
        // meanwhile asked to show another.
        slow.Resolve(CreatePicture());
        Host.Step(9);
        // After 9 steps the fade is under way, and after 24 it has to be over, with the full
        // colour of the later picture.
        Assert.InRange(_image.Desaturate, 0.1f, 0.9f);
        Host.Step(15);
        Assert.Equal((sprite, true, 0), (_image.Sprite, _image.Enabled, _image.Desaturate));
    }

    [Fact]
    public void ALoadedPictureIsShownWithoutFading()
    {
        Promise<Sprite> loaded = new();
        // Resolved before the fetch, so there was no wait to cover with a fade and the colour is
        // right without a step.
        loaded.Resolve(CreatePicture());
        _card.FetchImage(_image, loaded);
        Assert.Equal((true, 0), (_image.Enabled, _image.Desaturate));
    }

    private static Sprite CreatePicture() => new(new Texture(2, 2));

    private sealed class Card : ContentItemRenderer
    {
        public override void Render(JsonNode item, IContentRenderingContext context) { }
    }
}
