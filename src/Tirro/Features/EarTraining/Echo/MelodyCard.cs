using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A card with the name and the staff of a tune. It is scaled to the available space.</summary>
internal sealed class MelodyCard
{
    private const float Width = 372;
    private const float Height = 332;
    private const float StaffWidth = 316;
    private const float StaffHeight = 112;
    /// <summary>The maximum scale, which the card has in a large window.</summary>
    private const float WideScale = 1.5f;

    private readonly TextLabel _name = Parts.Label("", "Title 2", "text-secondary", HorizontalAlignment.Center);

    public MelodyCard() => Object = Cards.Card("Sheet", Anchored.Middle(Width, Height))
        .With(new FillScaled { MaxScale = WideScale })
        .With(new SceneObject("Name") { Anchored.Top(24, 20, PageFrame.Margin), _name }, Staff.Object);

    public SceneObject Object { get; }

    /// <summary>The staff. The card has space below it for the G under the lowest C, and for the letters of the
    /// notes.</summary>
    public MelodySheetDisplay Staff { get; } = new(Anchored.Top(StaffHeight, 78, (Width - StaffWidth) / 2));

    public string Name { set => _name.Text = value; }

    /// <summary>Shows a tune after the learner has played it. The notes are green if the microphone has recognised
    /// them.</summary>
    public void ShowPlayed(MelodyClip melody, bool wasRecognised)
    {
        Name = melody.MelodyId;
        // The notes would otherwise keep the colours of the earlier attempt for a while.
        Staff.SetValue(null);
        Staff.SetValue(new(melody.Notes, wasRecognised ? melody.Notes.Length : -1, default));
    }
}
