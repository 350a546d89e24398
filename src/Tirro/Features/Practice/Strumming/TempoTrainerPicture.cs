using Tirro.UI;

namespace Tirro.Practice;

/// <summary>What a learner looks at who keeps a tempo: the chord to strum, and beside it a metronome.</summary>
internal sealed class TempoTrainerPicture
{
    private const float CardWidth = 180, Height = 384;

    public TempoTrainerPicture()
    {
        Metronome = TempoTrainerMetronome.Build(out var wood);
        Object = new("Trainer")
        {
            Place.Middle(2 * CardWidth + 12, Height),
            Cards.Card("Hold", Place.Left(0, CardWidth, Height)).With(Chord.Object),
            Cards.Card("Keep", Place.Right(0, CardWidth, Height)).With(wood),
        };
    }

    public SceneObject Object { get; }

    public HeldChord Chord { get; } = HeldChord.Tall();

    public TempoTrainerMetronome Metronome { get; }
}
