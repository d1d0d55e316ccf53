namespace RibbonRoom;

/// <summary>A chest on the calendar's track, above the day on which it is reached.</summary>
public sealed class CalendarProgressChest : Component
{
    private const float SmallestScale = 0.8f,
        LargestScale = 1.15f;

    public Node Chest = null!;
    public Figure ChestImage = null!;
    public Node StepMarker = null!;
    public Label DayText = null!;
    public Button Button = null!;

    /// <param name="share">How far along the track it stands; the farther, the larger.</param>
    public void Place(float share)
    {
        Node.AnchorMin = Node.AnchorMax = new(share, 0.5f);
        Node.AnchoredPosition = Vector2.Zero;
        Chest.SetScale(Maths.Lerp(SmallestScale, LargestScale, share));
    }

    public void Show(string skin, int day, bool isReached, bool isCollected)
    {
        DayText.Text = $"{day}";
        ChestImage.Skin = $"{skin} chest--{(isCollected ? "open" : "closed")}";
        if (isReached && !StepMarker.Active)
            AnimationLoop.Named("PopIn").StartAnim(StepMarker);
        StepMarker.SetActive(isReached);
    }
}
