namespace RibbonRoom;

/// <summary>Marks the board's area: an item dropped outside it goes home.</summary>
public class BoardDropArea : Component
{
    public BoardControllerBase? Board { get; private set; }

    protected override void OnCreate() => Board = Node.GetComponentInParents<BoardControllerBase>();
}
