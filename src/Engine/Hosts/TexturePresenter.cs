/*
 * Keeps a streaming texture as large as the picture and draws it into an area of the window. Reset
 * must run before the first Show, since it creates the texture. Show uploads just the changed
 * parts and relies on the texture for the rest, so the first Show after a Reset needs the whole
 * picture in its list; isWhole isn't consulted.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Shows pictures through SDL's renderer: copies the changed parts into a texture, and draws that.</summary>
internal sealed unsafe class TexturePresenter : WindowPresenter
{
    private readonly SDL_Renderer* _renderer;
    private SDL_Texture* _texture;

    public TexturePresenter(SDL_Window* window)
    {
        _renderer = SDL_CreateRenderer(window, (Utf8String)null);
        if (_renderer is null)
            throw new InvalidOperationException("No picture in the window: " + SDL_GetError());
    }

    public override void Reset(int width, int height)
    {
        if (_texture is not null)
            SDL_DestroyTexture(_texture);
        // Show copies the rows unconverted, so the picture's pixels must be in this format: blue,
        // green, red, alpha in memory on a little-endian processor.
        _texture = SDL_CreateTexture(
            _renderer, SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888, SDL_TextureAccess.SDL_TEXTUREACCESS_STREAMING,
            width, height);
        if (_texture is null)
            throw new InvalidOperationException("No texture for the picture: " + SDL_GetError());
        SDL_SetTextureBlendMode(_texture, SDL_BlendMode.SDL_BLENDMODE_NONE);
    }

    public override void Show(SKPixmap picture, IReadOnlyList<SKRectI> changed, bool isWhole, SDL_Rect area)
    {
        foreach (var part in changed)
        {
            SDL_Rect rect = new() { x = part.Left, y = part.Top, w = part.Width, h = part.Height };
            // The pointer is to the part's first pixel, while the row length is that of the whole
            // picture, so each step lands on the part's next row.
            SDL_UpdateTexture(_texture, &rect, picture.GetPixels(part.Left, part.Top), picture.RowBytes);
        }

        SDL_FRect target = new() { x = area.x, y = area.y, w = area.w, h = area.h };
        SDL_SetRenderDrawColorFloat(_renderer, LetterboxColour.R, LetterboxColour.G, LetterboxColour.B, 1);
        SDL_RenderClear(_renderer);
        SDL_RenderTexture(_renderer, _texture, null, &target);
        SDL_RenderPresent(_renderer);
    }

    public override void Dispose()
    {
        // The texture belongs to the renderer, so it goes first.
        SDL_DestroyTexture(_texture);
        SDL_DestroyRenderer(_renderer);
    }
}
