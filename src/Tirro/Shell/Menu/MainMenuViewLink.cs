namespace Tirro.Shell;

/// The menu keeps nothing.
public readonly record struct MainMenuViewModel;

/// What the scene does for the menu.
public readonly record struct MainMenuSceneData(SceneEvent OnDismiss, SceneEvent OnAbout);

public abstract class MainMenuViewViewLink : ReactiveLink<MainMenuViewModel, MainMenuSceneData>;
