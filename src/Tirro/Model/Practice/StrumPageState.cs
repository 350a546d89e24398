/*
 * Selects the strumming page's display; Video, being zero, is the default.
 */
namespace Tirro.Model;

public enum StrumPageState
{
    Video,
    Diagram,
}
