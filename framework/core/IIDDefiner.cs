namespace Norvane;

/// <summary>Gives a scene object its string ID.</summary>
public interface IIDDefiner
{
    string ID { get; set; }
}
