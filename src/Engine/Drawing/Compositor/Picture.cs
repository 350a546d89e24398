using SkiaSharp;

namespace Engine;

/// Pixels that follow a display list: finds out what has changed since the last pass, and draws that.
internal sealed class Picture
{
    private static int _lastPass;

    private readonly ClipStack _clipStack = new();
    private DisplayList _before = new();
    private int _pass;

    public DisplayList List { get; private set; } = new();

    public Damage Damage { get; } = new();

    /// The list for the new pass is filled by the caller.
    public DisplayList Begin()
    {
        (List, _before) = (_before, List);
        return List;
    }

    public void FindDamage(SKRectI surface)
    {
        var before = _pass;
        _pass = ++_lastPass;
        foreach (ref readonly var item in List.Items)
            item.What.Drawn.SeenIn = _pass;
        // What was there and is no longer.
        foreach (ref readonly var item in _before.Items)
            if (item.What.Drawn.SeenIn != _pass)
                Damage.Add(item.Bounds, surface);

        foreach (ref readonly var item in List.Items)
        {
            if (item.What is BackdropBlur blur && Damage.Touches(item.Bounds))
                blur.Forget();
            ref var drawn = ref item.What.Drawn;
            var clip = item.Clip < 0 ? 0 : List.Clips[item.Clip].Hash;
            if (!item.What.AddDamage(Damage, item, surface) || drawn.Pass != before || drawn.Alpha != item.Alpha ||
                drawn.Clip != clip || drawn.Place != item.Place || drawn.Size != item.Size)
            {
                if (drawn.Pass == before)
                    Damage.Add(drawn.Bounds, surface);
                Damage.Add(item.Bounds, surface);
            }

            drawn = new(item.Place, item.Size, item.Alpha, clip, item.Bounds, _pass) { SeenIn = _pass };
        }
    }

    /// Draws one part anew, on this ground. The canvas' origin is the picture's.
    public void Draw(SKCanvas canvas, SKRectI part, SKColorF ground)
    {
        canvas.Save();
        canvas.ClipRect(part);
        canvas.Clear(ground);
        _clipStack.Begin(canvas, List);
        foreach (ref readonly var item in List.Items)
        {
            if (item.Alpha <= 0 || !item.Bounds.IntersectsWith(part))
                continue;
            _clipStack.Enter(item.Clip);
            var saved = canvas.Save();
            canvas.Concat(item.Place.ToSkia());
            Draw(item, canvas);
            // Also after one that failed halfway.
            canvas.RestoreToCount(saved);
        }

        _clipStack.Enter(-1);
        canvas.Restore();
    }

    private static void Draw(in DrawItem item, SKCanvas canvas)
    {
        try
        {
            item.What.Draw(new DrawArea(canvas, item.Size.X, item.Size.Y, item.Alpha));
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, item.What.ToString());
        }
    }
}
