namespace Orvo.UI.Visual;

/// A text whose look comes from the house style.
public class StyledTextBase : TextLabel;

/// The text that documents name.
public sealed class Text : StyledTextBase;
