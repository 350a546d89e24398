using SkiaSharp;

namespace Engine;

/// <summary>Confetti that flies up, turns and falls. It is clipped to the rectangle.</summary>
public sealed class ParticleBurst : Graphic
{
    private static readonly SKPaint Paint = new() { IsAntialias = true };

    private Particle[] _particles = [];
    private Tween? _flight;
    private float _age;

    /// <summary>A piece of confetti. Times are in seconds.</summary>
    /// <param name="Rotation">Radians per second in the plane of the picture.</param>
    /// <param name="Flutter">Radians per second about the long side of the piece, which makes it look thinner and wider
    /// again.</param>
    private readonly record struct Particle(
        Vector2 Velocity, float Delay, float Life, float Rotation, float Flutter, Vector2 Size, Colour Colour);

    public ParticleBurst() => IsHitTestVisible = false;

    public List<Colour> Colours { get; } = [];

    public int Count { get; set; } = 80;

    /// <summary>The starting point, as a fraction of the rectangle from its lower left corner.</summary>
    public Vector2 Origin { get; set; } = new(0.5f);

    /// <summary>The mean direction in degrees, counter-clockwise; 90 is up.</summary>
    public float Direction { get; set; } = 90;

    /// <summary>The range of directions in degrees.</summary>
    public float Spread { get; set; } = 360;

    /// <summary>The initial speed of the fastest pieces in units per second. The slowest have a third of it.</summary>
    public float Speed { get; set; } = 900;

    /// <summary>The acceleration downwards in units per second squared.</summary>
    public float Gravity { get; set; } = 700;

    /// <summary>The length of the largest pieces in units.</summary>
    public float Size { get; set; } = 12;

    /// <summary>The duration of a burst in seconds.</summary>
    public float Seconds { get; set; } = 2.2f;

    /// <summary>Whether bursts follow one another until <see cref="Stop"/> is called.</summary>
    public bool Repeats { get; set; }

    [Derived]
    public bool IsPlaying => _flight is { IsOver: false };

    /// <summary>Starts a burst, or restarts the current one.</summary>
    public void Play()
    {
        Stop();
        _particles = CreateParticles(Stage.Running.Random);
        // The value is the age in seconds, so it ends at the duration.
        _flight = this.TweenFloat(() => 0, ShowAt, Seconds, Seconds).Ease(Ease.Linear).Repeat(Repeats ? -1 : 1)
            .Completed(Stop);
    }

    public void Stop()
    {
        _flight?.Kill();
        _flight = null;
        _particles = [];
        Invalidate();
    }

    protected internal override void DisableStep()
    {
        Stop();
        base.DisableStep();
    }

    protected internal override void Draw(in DrawArea area)
    {
        if (_particles.Length == 0)
            return;
        area.Canvas.ClipRect(area.Rect);
        var origin = new Vector2(Origin.X * area.Width, (1 - Origin.Y) * area.Height);
        foreach (var particle in _particles)
            Draw(particle, area, origin);
    }

    private void Draw(in Particle particle, in DrawArea area, Vector2 origin)
    {
        // Drag takes most of the speed in the first half second; then the pieces sink evenly.
        const float drag = 3;
        var age = _age - particle.Delay;
        if (age <= 0 || age >= particle.Life)
            return;
        var travelTime = (1 - MathF.Exp(-drag * age)) / drag;
        var fall = Gravity * (age - travelTime) / drag;
        var position = origin + particle.Velocity * travelTime + new Vector2(0, fall);
        var fade = Math.Min(1, (particle.Life - age) / (particle.Life * 0.25f));
        Paint.ColorF = area.ApplyAlpha(particle.Colour.WithAlpha(particle.Colour.A * Colour.A * fade));
        var canvas = area.Canvas;
        canvas.Save();
        canvas.Translate(position.X, position.Y);
        canvas.RotateRadians(particle.Rotation * age);
        canvas.Scale(1, MathF.Cos(particle.Flutter * age));
        var half = particle.Size / 2;
        canvas.DrawRoundRect(new SKRect(-half.X, -half.Y, half.X, half.Y), half.Y / 2, half.Y / 2, Paint);
        canvas.Restore();
    }

    private Particle[] CreateParticles(SeededRandom random)
    {
        var particles = new Particle[Count];
        for (var i = 0; i < particles.Length; i++)
        {
            var angle = (Direction + random.NextFloat(-Spread, Spread) / 2) * MathF.PI / 180;
            var size = Size * random.NextFloat(0.6f, 1);
            var velocity = new Vector2(MathF.Cos(angle), -MathF.Sin(angle)) * Speed * random.NextFloat(0.33f, 1);
            var colour = Colours.Count == 0 ? Colour : Colours[random.NextInt(0, Colours.Count)];
            particles[i] = new(
                velocity, random.NextFloat(0, Seconds * 0.06f),
                Seconds * random.NextFloat(0.6f, 0.94f), random.NextFloat(-5, 5), random.NextFloat(5, 14),
                new(size, size * random.NextFloat(0.6f, 0.85f)), colour);
        }

        return particles;
    }

    private void ShowAt(float age)
    {
        _age = age;
        Invalidate();
    }
}
