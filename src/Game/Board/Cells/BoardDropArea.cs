namespace RibbonRoom;

/// <summary>The area of the board in which items can be dropped. An item that is dropped outside returns to its cell.</summary>
public class BoardDropArea : Component
{
    public BoardControllerBase? Board { get; private set; }

    protected override void OnCreate() => Board = Node.GetComponentInParents<BoardControllerBase>();
}
