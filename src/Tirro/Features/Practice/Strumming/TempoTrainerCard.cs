using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A chord to strum, and a metronome that one can see.</summary>
internal sealed class TempoTrainerCard
{
    public const float Height = 150;

    public TempoTrainerCard(HeldChord chord)
    {
        var metronome = TempoTrainerMetronome.Build(Place.Right(24, 90, 90), out var swinging);
        Metronome = swinging;
        Object = Cards.Card("Trainer", Place.Middle(372, Height)).With(chord.Object, metronome);
    }

    public SceneObject Object { get; }

    public TempoTrainerMetronome Metronome { get; }
}
