/*
 * Implements the partial hook that passes gameplay camera activation to the tutorial.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    static partial void ProcessGameplayCameraActivation() => TutorialController.Instance.ProcessGameplayCameraActivation();
}
