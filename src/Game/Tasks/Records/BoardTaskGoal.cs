namespace RibbonRoom;

/// <summary>An item that a task requires, and its quantity.</summary>
public class BoardTaskGoal
{
    [RequiredContent("it asks for nothing")]
    public int ItemSet;
    public int ItemLevel;

    [RequiredContent("it asks for nothing")]
    public int Quantity = 1;

    public BoardTaskGoal() { }

    public BoardTaskGoal(int itemSet, int itemLevel, int quantity) => (ItemSet, ItemLevel, Quantity) = (itemSet, itemLevel, quantity);
}
