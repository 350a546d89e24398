namespace Tirro.Shell;

/// <summary>The menu keeps nothing.</summary>
public readonly record struct MainMenuViewModel;

/// <summary>What the scene does for the menu.</summary>
public readonly record struct MainMenuSceneData(SceneEvent OnDismiss, SceneEvent OnAbout);

public abstract class MainMenuViewViewLink : ReactiveLink<MainMenuViewModel, MainMenuSceneData>;
