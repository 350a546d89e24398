using SkiaSharp;

namespace Engine;

/// <summary>Draws the same objects in one pass after another: finds out what has changed since the last pass, and
/// redraws only that.</summary>
internal sealed class IncrementalRenderer
{
    private static int _passCounter;

    private readonly ClipStack _clipStack = new();
    private DisplayList _previousList = new();
    private int _pass;

    /// <summary>Items that have moved less than this, in pixels, aren't redrawn.</summary>
    public float MoveTolerance { get; init; }

    public DisplayList List { get; private set; } = new();

    public Damage Damage { get; } = new();

    /// <summary>Begins a pass, and returns the list for it, which the caller fills.</summary>
    public DisplayList Begin()
    {
        (List, _previousList) = (_previousList, List);
        return List;
    }

    /// <summary>Compares the list with that of the last pass, and adds to the damage what has to be
    /// redrawn.</summary>
    public void FindDamage(SKRectI surface)
    {
        var previousPass = _pass;
        _pass = ++_passCounter;
        foreach (ref readonly var item in List.Items)
            item.Drawable.Drawn.ListedPass = _pass;
        // Items that are gone.
        foreach (ref readonly var item in _previousList.Items)
        {
            if (item.Drawable.Drawn.ListedPass != _pass)
                Damage.Add(item.Bounds, surface);
        }

        foreach (ref readonly var item in List.Items)
        {
            if (item.Drawable is BackdropBlur blur && Damage.Intersects(item.Bounds))
                blur.ClearCache();
            ref var drawn = ref item.Drawable.Drawn;
            var clipHash = item.Clip < 0 ? 0 : List.Clips[item.Clip].Hash;
            var transform = IsNear(drawn.Transform, item.Transform) ? drawn.Transform : item.Transform;
            if (!item.Drawable.AddDamage(Damage, item, surface) || drawn.Pass != previousPass ||
                drawn.Alpha != item.Alpha || drawn.Clip != clipHash || drawn.Transform != transform ||
                drawn.Size != item.Size)
            {
                if (drawn.Pass == previousPass)
                    Damage.Add(drawn.Bounds, surface);
                Damage.Add(item.Bounds, surface);
                transform = item.Transform;
            }

            drawn = new(transform, item.Size, item.Alpha, clipHash, item.Bounds, _pass) { ListedPass = _pass };
        }
    }

    private bool IsNear(in Matrix3x2 a, in Matrix3x2 b) =>
        a.M11 == b.M11 && a.M12 == b.M12 && a.M21 == b.M21 && a.M22 == b.M22 &&
        MathF.Abs(a.M31 - b.M31) <= MoveTolerance && MathF.Abs(a.M32 - b.M32) <= MoveTolerance;

    /// <summary>Redraws a part over this background. The canvas and the picture have the same origin.</summary>
    public void Draw(SKCanvas canvas, SKRectI part, SKColorF background)
    {
        canvas.Save();
        canvas.ClipRect(part);
        canvas.Clear(background);
        _clipStack.Begin(canvas, List);
        foreach (ref readonly var item in List.Items)
        {
            if (item.Alpha <= 0 || !item.Bounds.IntersectsWith(part))
                continue;
            _clipStack.SetClip(item.Clip);
            var saved = canvas.Save();
            canvas.Concat(item.Transform.ToSkia());
            Draw(item, canvas);
            // Also undoes the clips of an item that threw.
            canvas.RestoreToCount(saved);
        }

        _clipStack.SetClip(-1);
        canvas.Restore();
    }

    private static void Draw(in DrawItem item, SKCanvas canvas)
    {
        try
        {
            item.Drawable.Draw(new DrawArea(canvas, item.Size.X, item.Size.Y, item.Alpha));
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, item.Drawable.ToString());
        }
    }
}
