using Orvo.Remoting.Storage;

namespace Tirro.EarTraining;

/// <summary>Shows the home page or a session, depending on its value.</summary>
internal sealed class EarTrainingView : ViewModelComponent<EarTrainingViewModel?>
{
    /// <summary>Creates the view. If <paramref name="reset"/> is null, the home page has no button to reset the
    /// progress.</summary>
    public EarTrainingView(IEarTrainingController controller, IAssetProvider pageAssets, Action? reset = null)
    {
        Home = new(controller.StartSession, controller.StartTopicSession, reset);
        Exercise = new(controller, pageAssets);
        // The new object becomes this component's Object.
        _ = new SceneObject("Pages") { RectNode.Fill(), this, Home.Object, Exercise.Object };
    }

    public EarTrainingHomePageView Home { get; }

    public EarTrainingExercisePageView Exercise { get; }

    protected override void ModelDidUpdate(EarTrainingViewModel? newValue)
    {
        base.ModelDidUpdate(newValue);
        if (newValue is null)
            return;
        Home.SetValue(newValue.HomeViewModel);
        Exercise.SetValue(newValue.ExerciseViewModel);
        Home.Object.Active = newValue.Page == EarTrainingPageEnum.Home;
        Exercise.Object.Active = newValue.Page == EarTrainingPageEnum.Exercise;
    }
}
