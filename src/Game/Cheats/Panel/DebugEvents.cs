/// <summary>What testers want to see on top of the game. The records lie beside their options.</summary>
public static partial class DebugEvents;
