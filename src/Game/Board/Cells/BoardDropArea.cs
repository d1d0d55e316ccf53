namespace RibbonRoom;

/// <summary>An item that is dropped outside this area returns to its cell.</summary>
public class BoardDropArea : Component
{
    public BoardControllerBase? Board { get; private set; }

    protected override void OnCreate() => Board = Node.GetComponentInParents<BoardControllerBase>();
}
