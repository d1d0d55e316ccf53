namespace RibbonRoom;

/// <summary>A chest on the calendar's track, with the number of days after which the player reaches it.</summary>
public sealed class CalendarChestView : Component
{
    private const float MinChestScale = 0.8f,
        MaxChestScale = 1.15f;

    public Node ChestNode = null!;
    public Figure ChestFigure = null!;
    public Node ReachedMarker = null!;
    public Label DayText = null!;
    public Button Button = null!;

    /// <param name="trackFraction">The position along the track from 0 to 1. Chests further along are larger.</param>
    public void SetPositionOnTrack(float trackFraction)
    {
        Node.AnchorMin = Node.AnchorMax = new(trackFraction, 0.5f);
        Node.AnchoredPosition = Vector2.Zero;
        ChestNode.SetScale(Maths.Lerp(MinChestScale, MaxChestScale, trackFraction));
    }

    public void UpdateChest(string skin, int day, bool isReached, bool isCollected)
    {
        DayText.Text = $"{day}";
        ChestFigure.Skin = $"{skin} chest--{(isCollected ? "open" : "closed")}";
        if (isReached && !ReachedMarker.Active)
            AnimationPreset.GetByName("PopIn").StartAnimation(ReachedMarker);
        ReachedMarker.SetActive(isReached);
    }
}
