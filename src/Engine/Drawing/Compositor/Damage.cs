using SkiaSharp;

namespace Engine;

/// <summary>The parts of the surface that have to be redrawn: a few rectangles that don't overlap.</summary>
internal sealed class Damage
{
    /// <summary>If there are more parts, the two closest ones are merged.</summary>
    private const int MaxParts = 6;

    private readonly List<SKRectI> _parts = [];

    public IReadOnlyList<SKRectI> Parts => _parts;

    public bool IsEmpty => _parts.Count == 0;

    public bool Intersects(SKRectI area)
    {
        foreach (var part in _parts)
        {
            if (part.IntersectsWith(area))
                return true;
        }

        return false;
    }

    public void Clear() => _parts.Clear();

    /// <summary>Adds a rectangle, cropped to the surface.</summary>
    public void Add(SKRectI part, SKRectI surface)
    {
        if (!part.IntersectsWith(surface))
            return;
        part = SKRectI.Intersect(part, surface);
        // Merges it with each part that it touches. The result may touch others.
        for (var i = 0; i < _parts.Count; i++)
        {
            if (_parts[i].IntersectsWith(part))
            {
                if (Contains(_parts[i], part))
                    return;
                part = SKRectI.Union(part, _parts[i]);
                _parts.RemoveAt(i);
                i = -1;
            }
        }

        _parts.Add(part);
        if (_parts.Count > MaxParts)
            MergeClosest(surface);
    }

    private static bool Contains(SKRectI outer, SKRectI inner) =>
        outer.Left <= inner.Left && outer.Top <= inner.Top &&
        outer.Right >= inner.Right && outer.Bottom >= inner.Bottom;

    /// <summary>Merges the two parts whose union adds the least area.</summary>
    private void MergeClosest(SKRectI surface)
    {
        var first = 0;
        var second = 1;
        var minWaste = long.MaxValue;
        for (var i = 0; i < _parts.Count; i++)
        {
            for (var j = i + 1; j < _parts.Count; j++)
            {
                var waste = Area(SKRectI.Union(_parts[i], _parts[j])) - Area(_parts[i]) - Area(_parts[j]);
                if (waste < minWaste)
                {
                    first = i;
                    second = j;
                    minWaste = waste;
                }
            }
        }

        var union = SKRectI.Union(_parts[first], _parts[second]);
        _parts.RemoveAt(second);
        _parts.RemoveAt(first);
        Add(union, surface);
    }

    private static long Area(SKRectI part) => (long)part.Width * part.Height;
}
