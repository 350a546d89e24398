namespace Orvo.UI.Visual;

/// The base of the framework's visible components.
public abstract class BasicUIComponent : LifecycleBehaviour;
