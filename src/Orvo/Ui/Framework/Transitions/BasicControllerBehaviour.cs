namespace Orvo.UI;

/// The base of controllers that are views themselves.
public abstract class BasicControllerBehaviour : View;
