/*
 * Builds one scene object with a title and two columns, an introduction and an exercise, of which
 * Show makes one active at a time. The owner supplies the content and the continue action, and
 * calls Show again when its card changes. The frame keeps no card, only the last sound it started,
 * so repeated calls don't restart it.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Shows a card in two steps: first an introduction, then its question with its sound.</summary>
internal sealed class FlashcardFrame
{
    private readonly TextLabel _title = Parts.Label("", "Heading 2", null, HorizontalAlignment.Center);
    private readonly SceneObject _introWindow;
    private readonly SceneObject _exerciseWindow;
    private readonly ISynthAudioPlayer _player;
    private IReadOnlyList<SamplerSequence>? _lastSound;

    public FlashcardFrame(
        ISynthAudioPlayer player, string question, Action onContinue, IReadOnlyList<SceneObject> intro,
        params IReadOnlyList<SceneObject> exercise)
    {
        _player = player;
        _introWindow = BuildColumn("Intro", [.. intro, Buttons.Primary("Continue", onContinue)]);
        _exerciseWindow = BuildColumn("Exercise", [
            new("Question") { Parts.Label(question, "Body 1", null, HorizontalAlignment.Center) },
            Buttons.Secondary("Play", player.Play, icon: "volume"), .. exercise]);
        Object = BuildColumn("Card", new SceneObject("Title") { _title }, _introWindow, _exerciseWindow);
    }

    public SceneObject Object { get; }

    /// <summary>Shows the card. The sound is played automatically once after the introduction.</summary>
    public void Show(string title, bool isIntro, IReadOnlyList<SamplerSequence> sound)
    {
        _title.Text = title;
        _introWindow.Active = isIntro;
        _exerciseWindow.Active = !isIntro;
        _player.SetTracks(sound);
        // Lists are compared by reference: a copied card that keeps its list stays silent, while a
        // new list with equal content plays. The introduction returns before the sound is stored,
        // so the question after it still plays.
        if (isIntro || sound == _lastSound)
            return;
        _lastSound = sound;
        _player.Play();
    }

    private static SceneObject BuildColumn(string name, params SceneObject[] content) =>
        new SceneObject(name) { new VerticalGroup { Spacing = 12, ForceExpand = (true, false) } }.With(content);
}
