namespace RibbonRoom;

public partial class InventoryEntity
{
    /// <summary>The period in which the player can exchange the items of an archived version for a reward.</summary>
    public class ArchiveTaskEntity : IExpiring
    {
        [SavedTime(SavedTimeKind.CorrectedByOwner)]
        public long EndTimeSeconds;
        public int LinkId;

        /// <summary>The reward that the player was promised.</summary>
        public int RewardSet,
            RewardLevel;
        public bool Activated;
        public bool Removed;

        public AbsenceMeasuredBySystemClock? DoubtfulTime { get; set; }

        long IExpiring.EndsAtMs
        {
            get => IsActive() ? EndTimeSeconds * 1000 : 0;
            set => EndTimeSeconds = value / 1000;
        }

        public ArchiveTaskEntity() { }

        public ArchiveTaskEntity(long endTimeSeconds, int linkId) => (EndTimeSeconds, LinkId) = (endTimeSeconds, linkId);

        public bool IsWaitingToBeShown() => !Activated && !Removed;

        public bool IsActive() => Activated && !Removed;

        public bool IsCompletedButStillShown() => Activated && Removed;

        public bool CanBeRemovedFromSave() => !Activated && Removed;
    }
}
