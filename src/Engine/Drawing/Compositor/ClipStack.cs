using SkiaSharp;

namespace Engine;

/// <summary>Applies the masks of each item to the canvas.</summary>
internal sealed class ClipStack
{
    private readonly List<int> _entered = [];
    private readonly List<int> _wanted = [];
    private SKCanvas _canvas = null!;
    private DisplayList _list = null!;

    public void Begin(SKCanvas canvas, DisplayList list)
    {
        _canvas = canvas;
        _list = list;
        _entered.Clear();
    }

    /// <summary>Applies the mask with this index and all masks around it, and removes the others. -1 removes
    /// all.</summary>
    public void Enter(int clip)
    {
        if (clip == (_entered.Count == 0 ? -1 : _entered[^1]))
            return;
        _wanted.Clear();
        for (var at = clip; at >= 0; at = _list.Clips[at].Parent)
            _wanted.Insert(0, at);
        var common = 0;
        while (common < _entered.Count && common < _wanted.Count && _entered[common] == _wanted[common])
            common++;
        while (_entered.Count > common)
            Leave();
        for (; common < _wanted.Count; common++)
            Push(_wanted[common]);
    }

    private void Push(int clip)
    {
        ref readonly var item = ref _list.Clips[clip];
        _canvas.Save();
        var before = _canvas.TotalMatrix;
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

        if (item.Mask.Softness != Vector2.Zero)
            _canvas.SaveLayer(rect, null);
        _canvas.SetMatrix(before);
        _entered.Add(clip);
    }

    private void Leave()
    {
        ref readonly var item = ref _list.Clips[_entered[^1]];
        if (item.Mask.Softness != Vector2.Zero)
        {
            _canvas.Concat(item.Transform.ToSkia());
            Fade(item, new(item.Size.X, 0), item.Mask.Softness.X);
            Fade(item, new(0, item.Size.Y), item.Mask.Softness.Y);
            _canvas.Restore();
        }

        _canvas.Restore();
        _entered.RemoveAt(_entered.Count - 1);
    }

    /// <summary>Fades the layer out at both ends along this direction.</summary>
    private void Fade(in ClipItem item, Vector2 way, float softness)
    {
        var length = way.Length();
        if (softness <= 0 || length <= 0)
            return;
        var part = Math.Min(0.5f, softness / length);
        using var shader = SKShader.CreateLinearGradient(
            new(0, 0), new(way.X, way.Y), [SKColors.Transparent, SKColors.Black, SKColors.Black, SKColors.Transparent],
            [0, part, 1 - part, 1], SKShaderTileMode.Clamp);
        using SKPaint paint = new() { Shader = shader, BlendMode = SKBlendMode.DstIn };
        _canvas.DrawRect(0, 0, item.Size.X, item.Size.Y, paint);
    }
}
