namespace RibbonRoom;

/// <summary>One well of a task card with the item that is wanted.</summary>
public class TaskGoalView : Component
{
    public Picture ItemImage = null!;
    public AnimationLoop TaskArrivalLoop = null!;
    public Node TickUI = null!;
    public Node WantedWell = null!;
    public Button Button = null!;
    public Node HotSalesIcon = null!;

    public void InitSprite(Sprite? sprite, float globalRate)
    {
        ItemImage.Sprite = sprite;
        ItemImage.Node.Parent!.SetScale(globalRate);
    }

    public void SetSatisfied(bool satisfied)
    {
        WantedWell.SetActive(satisfied);
        if (satisfied == TickUI.Active)
            return;
        TickUI.SetActive(satisfied);
        TickUI.KillTweens();
        if (satisfied)
            AnimationLoop.Named("PopIn").StartAnim(TickUI);
    }

    public void SetHotSalesIcon(bool enable) => HotSalesIcon.SetActive(enable);

    public void AnimateImage()
    {
        ResetImage();
        TaskArrivalLoop.StartAnim(ItemImage.Node);
    }

    public void Clear()
    {
        ResetImage();
        InitSprite(sprite: null, 1);
        SetSatisfied(false);
        SetHotSalesIcon(false);
    }

    private void ResetImage()
    {
        ItemImage.Node.KillTweens();
        ItemImage.Node.SetScale(1);
    }
}
