namespace RibbonRoom.BoardEvents;

/// <summary>The offer to exchange archived items has expired. Raised before its icon is removed.</summary>
public record struct ArchiveTaskEnded : IBusEvent;

public record struct RemoveArchiveTaskIcon(int ItemChainVersionId) : IBusEvent;

/// <summary>The last sale was undone or has become final.</summary>
public record struct UndoPeriodEnded : IBusEvent;

public record struct LevelUpPopupOpening : IBusEvent;
