namespace VevazAzovaz.Board;

/// <summary>Marks the board's area: an item dropped outside it goes home.</summary>
public class BoardBackground : Component;
