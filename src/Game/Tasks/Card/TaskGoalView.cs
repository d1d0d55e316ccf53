/*
 * Shows the state of one required item through its picture, check mark and icons, and resets all
 * of them so that the view can serve another goal.
 */
namespace RibbonRoom;

/// <summary>One goal of a task card, with a picture of the required item.</summary>
public class TaskGoalView : Component
{
    public Picture ItemImage = null!;
    public AnimationPreset ItemDeliveredAnimation = null!;
    public Node CheckMark = null!;
    public Node BackgroundOfSatisfiedGoal = null!;
    public Button Button = null!;
    public Node HotSalesIcon = null!;

    /// <summary>Shown instead of the check mark while the item is in the player's inventory.</summary>
    public Node InventoryIcon = null!;

    public void SetItemSprite(Sprite? sprite, float scale)
    {
        ItemImage.Sprite = sprite;
        // Scales the parent, because the picture's own scale belongs to the delivery animation and
        // is set back to 1 by ResetItemAnimation.
        ItemImage.Node.Parent!.SetScale(scale);
    }

    public void ShowWhetherSatisfied(bool isSatisfied)
    {
        BackgroundOfSatisfiedGoal.SetActive(isSatisfied);
        // Repeated updates with the same result stop here, so the check mark pops in only when the
        // goal becomes satisfied.
        if (isSatisfied == CheckMark.Active)
            return;
        CheckMark.SetActive(isSatisfied);
        // Ends an earlier pop animation that could still change the check mark.
        CheckMark.KillTweens();
        if (isSatisfied)
            AnimationPreset.GetByName("PopIn").StartAnimation(CheckMark);
    }

    public void SetHotSalesIconVisible(bool isVisible) => HotSalesIcon.SetActive(isVisible);

    public void PlayItemDeliveredAnimation()
    {
        // Starts from scale 1 even if the previous delivery animation was cut short.
        ResetItemAnimation();
        ItemDeliveredAnimation.StartAnimation(ItemImage.Node);
    }

    public void ResetGoalView()
    {
        ResetItemAnimation();
        SetItemSprite(sprite: null, 1);
        ShowWhetherSatisfied(false);
        SetHotSalesIconVisible(false);
        InventoryIcon.SetActive(false);
    }

    private void ResetItemAnimation()
    {
        ItemImage.Node.KillTweens();
        ItemImage.Node.SetScale(1);
    }
}
