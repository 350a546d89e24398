namespace Tirro.EarTraining;

/// <summary>Loads the course and the onboarding slides before the first session, and keeps them for later visits to the
/// page.</summary>
internal sealed class CourseLoader(EarTrainingSceneData scene)
{
    private Task<Contents>? _loading;

    /// <summary>Returns the contents. If loading has failed before, it is tried again.</summary>
    public Task<Contents> LoadAsync()
    {
        if (_loading is { IsCompletedSuccessfully: true })
            RegisterInstruments().LogErrors();
        else if (_loading is null or { IsCompleted: true })
            _loading = Load();
        return _loading;
    }

    private Task RegisterInstruments() => InstrumentLoader.Register(scene.PageAssets, scene.SamplersJsonUrl);

    private async Task<Contents> Load()
    {
        await RegisterInstruments();
        Log.Message("LoadCourse: " + scene.CourseJsonUrl);
        var (course, welcome) = (
            await scene.PageAssets.Json(scene.CourseJsonUrl), await scene.PageAssets.Json(scene.OnboardingJsonUrl));
        var topics = await Task.Run(() =>
            CourseDocument.LoadCourse(course, EarTrainingExerciseViewContent.WriteFlashcardMasteryData).ToArray());
        return new(new(topics), [.. welcome.Items.Select(EarTrainingExplainer.FromJson)]);
    }

    /// <summary>The course, and the slides that a new learner sees first.</summary>
    internal sealed record Contents(LearnerCourse Course, IReadOnlyList<EarTrainingExplainer> OnboardingSlides);
}
