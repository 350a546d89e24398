using SkiaSharp;

namespace Engine;

/// <summary>Clips the canvas to the masks around each item. Masks that the previous item had, too, stay
/// applied.</summary>
internal sealed class ClipStack
{
    private readonly List<int> _applied = [];
    private readonly List<int> _requested = [];
    private SKCanvas _canvas = null!;
    private DisplayList _list = null!;

    public void Begin(SKCanvas canvas, DisplayList list)
    {
        _canvas = canvas;
        _list = list;
        _applied.Clear();
    }

    /// <summary>Applies the mask with this index and all masks around it, and removes the others. -1 removes
    /// all.</summary>
    public void SetClip(int clip)
    {
        if (clip == (_applied.Count == 0 ? -1 : _applied[^1]))
            return;
        _requested.Clear();
        for (var index = clip; index >= 0; index = _list.Clips[index].Parent)
            _requested.Insert(0, index);
        var common = 0;
        while (common < _applied.Count && common < _requested.Count && _applied[common] == _requested[common])
            common++;
        while (_applied.Count > common)
            Pop();
        for (; common < _requested.Count; common++)
            Push(_requested[common]);
    }

    private void Push(int clip)
    {
        ref readonly var item = ref _list.Clips[clip];
        _canvas.Save();
        var matrix = _canvas.TotalMatrix;
        _canvas.Concat(item.Transform.ToSkia());
        SKRect rect = new(0, 0, item.Size.X, item.Size.Y);
        if (item.Mask.Radius > 0)
        {
            using SKRoundRect round = new(rect, item.Mask.Radius);
            _canvas.ClipRoundRect(round, antialias: true);
        }
        else
        {
            _canvas.ClipRect(rect, antialias: false);
        }

        // Soft edges need a layer of their own, which is faded when the mask ends.
        if (item.Mask.Softness != Vector2.Zero)
            _canvas.SaveLayer(rect, null);
        _canvas.SetMatrix(matrix);
        _applied.Add(clip);
    }

    private void Pop()
    {
        ref readonly var item = ref _list.Clips[_applied[^1]];
        if (item.Mask.Softness != Vector2.Zero)
        {
            _canvas.Concat(item.Transform.ToSkia());
            Fade(item, new(item.Size.X, 0), item.Mask.Softness.X);
            Fade(item, new(0, item.Size.Y), item.Mask.Softness.Y);
            _canvas.Restore();
        }

        _canvas.Restore();
        _applied.RemoveAt(_applied.Count - 1);
    }

    /// <summary>Fades the layer out at both ends along this direction.</summary>
    private void Fade(in ClipItem item, Vector2 direction, float softness)
    {
        var length = direction.Length();
        if (softness <= 0 || length <= 0)
            return;
        var fadeFraction = Math.Min(0.5f, softness / length);
        using var shader = SKShader.CreateLinearGradient(
            new(0, 0), new(direction.X, direction.Y),
            [SKColors.Transparent, SKColors.Black, SKColors.Black, SKColors.Transparent],
            [0, fadeFraction, 1 - fadeFraction, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { Shader = shader, BlendMode = SKBlendMode.DstIn };
        _canvas.DrawRect(0, 0, item.Size.X, item.Size.Y, paint);
    }
}
