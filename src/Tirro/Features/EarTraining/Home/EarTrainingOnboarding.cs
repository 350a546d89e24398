/*
 * Shows one slide at a time in a single ExplainerView, with the component's value as the index.
 * The bar's button calls Next, which raises the value, and ModelDidUpdate then fills the view, the
 * progress dots and the button text from Slides. After the last slide, Next calls the completion
 * action instead.
 */
using Orvo.Remoting.Storage;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>The slides that a new learner sees before the first session. The value is the index of the visible
/// one.</summary>
internal sealed class EarTrainingOnboarding : ViewModelComponent<int>
{
    private readonly DotProgressIndicator _progress = new(Anchored.Top(PageFrame.TitleHeight));
    private readonly PromptPlayer _player = new();
    private readonly ExplainerView _slide;
    private readonly SessionBar _bar;
    private readonly Action _onCompleted;

    public EarTrainingOnboarding(Action onCompleted, IAssetProvider assets)
    {
        _onCompleted = onCompleted;
        _slide = new(assets, _player);
        _slide.Object.Active = true;
        _bar = new(Next, static () => { }) { CanReplay = false, Message = "" };
        // The new object becomes this component's Object.
        _ = new SceneObject("Welcome", active: false)
        {
            RectNode.Fill(), this, _player, PageFrame.Background(),
            SessionBar.BuildBody(
                PageFrame.Column(PageFrame.TitleHeight, SessionBar.Height + 16, 16, _slide.Object)
                    .With(new FillViewHeight()),
                _progress.Object,
                Buttons.Back(RouterSingleton.GoBack)),
            _bar.Object,
        };
    }

    /// <summary>
    /// Set this before the value. While it is empty, ModelDidUpdate shows nothing, and Next
    /// completes at once because 0 + 1 isn't below 0.
    /// </summary>
    public IReadOnlyList<EarTrainingExplainer> Slides { get; set; } = [];

    protected override void ModelDidUpdate(int newValue)
    {
        base.ModelDidUpdate(newValue);
        if (newValue >= Slides.Count)
            return;
        // Stops what the previous slide was playing, since the player is shared by all slides.
        _player.Stop();
        _slide.Show(Slides[newValue], Theme.Colour("violet/400"));
        _progress.SetValue(new(Slides.Count, newValue));
        // With three slides, 0 and 1 give "Next", and 2 gives the closing text.
        _bar.NextText = newValue + 1 < Slides.Count ? "Next" : "Let's listen";
    }

    private void Next()
    {
        if (Value + 1 < Slides.Count)
            SetValue(Value + 1);
        else
            _onCompleted();
    }
}
