namespace RibbonRoom;

/// <summary>One goal of a task card, with a picture of the required item.</summary>
public class TaskGoalView : Component
{
    public Picture ItemImage = null!;
    public AnimationLoop ItemDeliveredLoop = null!;
    public Node CheckMark = null!;
    public Node SatisfiedBackground = null!;
    public Button Button = null!;
    public Node HotSalesIcon = null!;

    public void SetItemSprite(Sprite? sprite, float scale)
    {
        ItemImage.Sprite = sprite;
        ItemImage.Node.Parent!.SetScale(scale);
    }

    public void SetSatisfied(bool satisfied)
    {
        SatisfiedBackground.SetActive(satisfied);
        if (satisfied == CheckMark.Active)
            return;
        CheckMark.SetActive(satisfied);
        CheckMark.KillTweens();
        if (satisfied)
            AnimationLoop.GetByName("PopIn").StartAnimation(CheckMark);
    }

    public void SetHotSalesIconVisible(bool isVisible) => HotSalesIcon.SetActive(isVisible);

    public void PlayItemDeliveredAnimation()
    {
        ResetItemAnimation();
        ItemDeliveredLoop.StartAnimation(ItemImage.Node);
    }

    public void Clear()
    {
        ResetItemAnimation();
        SetItemSprite(sprite: null, 1);
        SetSatisfied(false);
        SetHotSalesIconVisible(false);
    }

    private void ResetItemAnimation()
    {
        ItemImage.Node.KillTweens();
        ItemImage.Node.SetScale(1);
    }
}
