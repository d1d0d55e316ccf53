namespace RibbonRoom;

/// <summary>Marks the board's area. An item dropped outside it returns to its cell.</summary>
public class BoardDropArea : Component
{
    public BoardControllerBase? Board { get; private set; }

    protected override void OnCreate() => Board = Node.GetComponentInParents<BoardControllerBase>();
}
