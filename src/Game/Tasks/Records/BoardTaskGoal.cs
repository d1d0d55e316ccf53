namespace RibbonRoom;

/// <summary>One kind of item that a task asks for, and how many of it.</summary>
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
