/*
 * Runs the choice between the options of one task, from OpenOptions through TryOn to apply or
 * cancel. _optionTask is the task being decided and _selectedOptionIndex the option last tried.
 * Trying on changes only what the character wears on screen. Applying writes to the record, either
 * by replacing an earlier choice in the edit mode or by completing the task for the first time,
 * and cancelling draws her from the record again.
 */
namespace RibbonRoom;

// The row of options: trying one on costs nothing and saves nothing until it is applied.
public sealed partial class CharacterStageController
{
    private const int NoOption = -1;

    public Node MetaOptionPanel = null!;
    public Node MetaOptions = null!;
    public Node MetaOptionExitButton = null!;
    public Node MetaOptionApplyButton = null!;

    private readonly List<MetaOptionController> _metaOptionControllers = [];
    private MetaTaskItem? _optionTask;
    private int _selectedOptionIndex = NoOption;

    public void OpenOptions(MetaTaskItem metaTaskItem, bool isInEditMode)
    {
        ClearOptions();
        _optionTask = metaTaskItem;
        // In the edit mode the recorded choice starts out selected: a recorded 2 marks the third
        // option and shows the apply button. A new task starts at -1, with nothing marked and no
        // apply button until an option is tried.
        _selectedOptionIndex = isInEditMode ? _metaEntity.GetSelectedMetaTask(metaTaskItem)?.SelectedOptionIndex ?? NoOption : NoOption;
        MetaOptionExitButton.SetActive(isInEditMode);
        MetaOptionApplyButton.SetActive(_selectedOptionIndex != NoOption);

        var data = metaTaskItem.MetaTaskItemData!;
        var pose = CurrentCharacterItem!.GetAnimation(data.Animation)?.ChoosingClip;
        CurrentCharacterItem.Hold(pose);
        for (var index = 0; index < data.OptionCount; index++)
        {
            var option = Views.Create<MetaOptionController>("MetaOption", MetaOptions);
            var icon = new CharacterPicture(RecordedOutfit.Trying(data, index).On(CharacterData), pose ?? "smile");
            // The callback captures the option and not the index, since a for loop shares one
            // index variable among its callbacks and a later click would read its final value.
            option.Initialize(icon, data, index, index == _selectedOptionIndex, () => TryOn(option));
            _metaOptionControllers.Add(option);
        }
    }

    private void TryOn(MetaOptionController chosen)
    {
        if (_isEditBlocked || _optionTask?.MetaTaskItemData is not { } data)
            return;
        _selectedOptionIndex = chosen.Index;
        _metaOptionControllers.ForEach(option => option.ArrangeStatus(option == chosen));
        MetaOptionApplyButton.SetActive(true);

        var item = CurrentCharacterItem!;
        // The outfit starts from the record each time, so options tried one after another do not
        // pile up.
        item.UpdateCharUI(RecordedOutfit.Trying(data, chosen.Index), withShadow: true);
        item.GetAnimation(data.Animation)?.Sparkle("TryOnPuff");
        item.React("admire");
    }

    public void GoBackFromOptions()
    {
        // The exit button is active only for options opened in the edit mode, so going back does
        // nothing during a new task.
        if (MetaOptionExitButton.IsActiveInTree)
            CancelOptionClicked();
    }

    public void ApplyOptionClicked()
    {
        if (_isEditBlocked || _optionTask is not { } task || _selectedOptionIndex == NoOption)
            return;
        // Cleared first, so that a second click on apply, or one on cancel or an option, finds no
        // task and returns.
        _optionTask = null;
        CurrentCharacterItem!.Hold(null);
        if (_isInEditMode)
        {
            _metaEntity.UpdateCompletedMetaTask(task, _selectedOptionIndex);
            Master.AvatarPortraitController.GetCharacterPortraitSpriteFromScreenShot(task.Level, _isVisit);
            CurrentCharacterItem!.React("cheer");
            BackToEditScreen(task);
        }
        else
        {
            SceneController.Instance!.CameraController.DropPanel(MetaOptionPanel);
            // CompleteTask runs up to its first await before it returns, so the task is settled by
            // the time SaveBoard is raised below.
            CompleteTask(task, _selectedOptionIndex).Forget();
        }
        EventBusRaiser.SaveBoard();
    }

    public void CancelOptionClicked()
    {
        if (_isEditBlocked || _optionTask is not { } task)
            return;
        // The record still holds the old choice, so drawing from it takes off whatever was tried
        // on.
        CurrentCharacterItem!.UpdateCharUI(RecordedOutfit, withShadow: true);
        BackToEditScreen(task);
        ClearOptions();
    }

    private void BackToEditScreen(MetaTaskItem task)
    {
        SlideEditUI(isShown: true);
        ZoomOut(task);
    }

    private void ClearOptions()
    {
        // Releases the pose that OpenOptions made her hold while the player was choosing.
        CurrentCharacterItem?.Hold(null);
        _metaOptionControllers.ForEach(option => option.Node.Destroy());
        _metaOptionControllers.Clear();
        _optionTask = null;
    }
}
