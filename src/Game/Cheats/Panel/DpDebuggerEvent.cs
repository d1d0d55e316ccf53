/// <summary>What the options of the debug panel ask for. A group's records lie beside its options.</summary>
public static partial class DpDebuggerEvent;
