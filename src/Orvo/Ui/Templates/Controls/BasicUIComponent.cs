namespace Orvo.UI.Visual;

public abstract class BasicUIComponent : LifecycleBehaviour;
