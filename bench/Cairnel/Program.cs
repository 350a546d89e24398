/*
 * Prints the figures that the arguments select; anything unknown, or `wave` without a path, prints
 * all three tables.
 */
using Cairnel.Figures;

switch (args)
{
    case ["wave", var path]: SteadyNotes.PrintFile(path); break;
    case ["cost"]: Cost.Print(); break;
    default:
        Tuning.Print();
        SteadyNotes.Print();
        Cost.Print();
        break;
}
