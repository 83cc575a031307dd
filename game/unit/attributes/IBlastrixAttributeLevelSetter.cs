/*
 * Declares one operation, which sets an attribute's upgrade level by its type.
 */
namespace Blastrix;

public interface IBlastrixAttributeLevelSetter
{
    void SetUpgradeLevelOfAttribute(BlastrixAttributeType attributeType, int level);
}
